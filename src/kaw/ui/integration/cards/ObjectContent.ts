/*
 * Shows groups of labelled values and, where items are input fields, runs the form that they make
 * up. Applying the configuration builds a control for each group, puts them into one layout and
 * attaches the actions of the content. The form comes into being on the first call of _getForm, so
 * the methods about forms fall back to the base class or to a plain result while there is none.
 * After each rendering, and whenever the width changes, the layout is told its width.
 */
import deepEqual from '../../../base/util/deepEqual.ts';
import requireModule from '../../../base/util/requireModule.ts';
import { ObjectPlaceholder } from '../../../f/cards/loading/ObjectPlaceholder.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Control } from '../../core/Control.ts';
import ResizeHandler, { type ResizeEvent } from '../../core/ResizeHandler.ts';
import Geometry from '../../dom/Geometry.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { Model } from '../../model/Model.ts';
import type {
  Bindable,
  CardAction,
  ContentSection,
  DataSection,
  StaticConfiguration,
} from '../manifest.ts';
import BindingHelper from '../util/BindingHelper.ts';
import BindingResolver from '../util/BindingResolver.ts';
import cardText from '../util/cardText.ts';
import { DataProviderFactory } from '../util/DataProviderFactory.ts';
import type { DataError } from '../util/dataTypes.ts';
import type { Form } from '../util/Form.ts';
import foreignData from '../util/foreignData.ts';
import { BaseContent } from './BaseContent.ts';
import type { FormKey } from './content/UnsentForms.ts';
import ObjectContentRenderer from './ObjectContentRenderer.ts';
import completeGroups from './object/completeGroups.ts';
import createGroup from './object/createGroup.ts';
import describeItem from './object/describeItem.ts';
import { GroupLayout } from './object/GroupLayout.ts';
import { ItemLists } from './object/ItemLists.ts';
import inputItems from './object/inputItems.ts';
import type { ObjectSection } from './object/sections.ts';
import type { FormFieldValue } from './parts.ts';

/** The content of object cards: groups of labelled values, some of which may be the fields of a form. */
export class ObjectContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.ObjectContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: ObjectContentRenderer,
    });
  }

  declare _configuration: ObjectSection;
  declare _layout: GroupLayout | undefined;
  declare _lists: ItemLists;
  /**
   * Stays undefined until _getForm is first called, so every other use has to allow for a content
   * without a form.
   */
  declare _form: Form | undefined;
  /**
   * Kept over renderings, so that exit can end the one registration.
   */
  declare _resizeId: string | undefined;

  constructor(...args: Arguments<ObjectContent>) {
    super(...args);
  }

  override init(): void {
    super.init();
    // Needed before any configuration is applied, since isCut and followConfiguration use the
    // lists without a check.
    this._lists = new ItemLists(this);
    this.setBusyIndicatorDelay(0);
  }

  override exit(): void {
    super.exit();
    this._form?.destroy();
    ResizeHandler.deregister(this._resizeId);
  }

  /** The controls of fields are many, and lie in a file of their own. */
  override async loadDependencies(): Promise<unknown> {
    const items = this.getParsedConfiguration().groups?.flatMap((group) => group.items ?? []);
    // Own keys only: a type such as "toString" would otherwise be found on the prototype and pass
    // for a field.
    const hasFields = items?.some(({ type }) => type && Object.hasOwn(inputItems, type));
    // The module has to be loaded by now because _getForm fetches it synchronously. Without fields
    // nothing is loaded, and the falsy result is no failure.
    return hasFields && requireModule('kaw/ui/integration/util/Form');
  }

  /** The action of an item must not make the content ready while further items are to come. */
  override applyConfiguration(): void {
    const { groups = [], actions } = this.getParsedConfiguration();
    // Has to come before the groups are created, as that may attach item actions; the event fired
    // at the end of this method is the one awaited here.
    this.awaitEvent('_groupsBuilt');

    this._layout = new GroupLayout(
      groups.map((group) => ({
        control: createGroup(group, this),
        isStretched: group.alignment === 'Stretch',
      })),
    );
    this.setAggregation('_content', this._layout.root);
    // Creating the groups above may have brought the form into being, so it is refreshed only
    // after they all exist.
    this._form?.refresh();

    this.getActions()?.attach({ area: 'Content', actions, control: this });
    this.fireEvent('_groupsBuilt');
  }

  override onDataChanged(): void {
    if (this._hasData()) {
      this.hideNoDataMessage();
    } else {
      this.showNoDataMessage({
        illustrationType: 'kawIllus-NoData',
        title: cardText('CARD_NO_ITEMS_ERROR_CHART'),
      });
    }
    this._form?.refresh();
  }

  /** Fields that it leaves empty would wipe out what the server has. */
  override _findForeignData(): DataError | undefined {
    return this.isFormIncomplete() ? foreignData(this.getModel()) : undefined;
  }

  override isCut(): boolean {
    return this._lists.exceed(this.getCardInstance().getModelSizeLimit());
  }

  /** A placeholder would take the field away from who is typing into it, and the next keys with it. */
  override isLoading(): boolean {
    // Both conditions are needed: a content without a form, or one whose form lacks the focus,
    // shows its loading state as usual.
    return super.isLoading() && !(this.hasForm() && this._holdsFocus());
  }

  override createLoadingPlaceholder(): ObjectPlaceholder {
    return new ObjectPlaceholder();
  }

  override getStaticConfiguration(): StaticConfiguration {
    const { data, groups = [], ...others } = this.getParsedConfiguration();
    // Whoever asks for the static configuration has now read the form, so isFormUnread answers
    // false from here on.
    if (this._form) {
      this._form.isUnread = false;
    }
    return {
      ...this._resolve(others),
      groups: groups.map(({ items = [], ...group }) => ({
        ...this._resolve(group),
        items: items.map((item) => describeItem(item, this)),
      })),
    };
  }

  override validateControls(showsErrors: boolean): void {
    this._form?.validateControls(showsErrors);
  }

  override hasForm(): boolean {
    return !!this._form?.hasControls();
  }

  override isFormHidden(): boolean {
    return this.hasForm() && !!this.getAggregation('_blockingMessage');
  }

  override isFormOf(section: ContentSection | null): boolean {
    // A form behind a blocking message still counts as shown if the card's error is one of a
    // request.
    const isShown = !this.isFormHidden() || this.getCardInstance()._errors.isOfRequest();
    // Two sections match if they agree in everything but their data, of which only the name is
    // compared. Sections that differ just in a request parameter therefore still pass this check;
    // the place of the data is checked separately.
    const describe = ({ data, ...shown }: ContentSection) => [shown, data?.name];
    return (
      this.hasForm() &&
      isShown &&
      this._data.isPlaceOf(section?.data) &&
      deepEqual(describe(section ?? {}), describe(this.getConfiguration()), 100)
    );
  }

  /** The lists go by the items that they were made for. */
  override followConfiguration(section: ObjectSection): void {
    // Read before the super call, which may replace the parsed configuration, and put back after
    // it. The controls on show were built from these very groups, so swapping them would part the
    // lists from their items.
    const { groups } = this.getParsedConfiguration();
    super.followConfiguration(section);
    this._parsedConfiguration.groups = groups;
    this._lists.followPaths();
  }

  override isFormUnread(): boolean {
    return !!this._form?.isUnread && this.getCardInstance()._isDrawnByHost();
  }

  override isFormIncomplete(): boolean {
    return !!this._form?.lacksData();
  }

  override getTypedValues(): FormFieldValue[] {
    // Only a missing form leads to the base class; an empty array from the form is an answer and
    // is kept.
    return this._form?.getTypedValues() ?? super.getTypedValues();
  }

  override describeForm(): FormKey {
    const id = this._form?.findRecordIds();
    // The base description is spread first, so the record ids and the addition flag of this form
    // win. Without a form both are undefined.
    return { ...super.describeForm(), id, isAddition: this._form?.hasAddition() };
  }

  override findRecordModels(): Model[] {
    return this._form?.findRecordModels() ?? super.findRecordModels();
  }

  override writeData(model: Model): void {
    this._form?.writeData(model);
  }

  override submitForm(): () => void {
    // The form's own function is handed on to the caller; without a form the base class supplies
    // one.
    return this._form?.submit() ?? super.submitForm();
  }

  override takeData(model: JSONModel, isRepeated: boolean, change: () => void): void {
    // The change must not get lost: with a form it is left to the form to run it, and without one
    // it runs at once.
    if (this._form) {
      this._form.takeData(model, isRepeated, change);
    } else {
      change();
    }
  }

  override clearData(model: JSONModel, change: () => void): void {
    if (this._form) {
      this._form.clearData(model, change);
    } else {
      change();
    }
  }

  override setFormFieldValue(field: FormFieldValue): void {
    this._getForm().setControlValue(field);
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    // While the content is loading, the busy state is off, so that it does not lie over the
    // placeholder.
    this.setBusy(!!this._form?.isBeingLeft() && !this.isLoading());
  }

  override onAfterRendering(): void {
    this._layout?.setWidth(Geometry.boxOf(this.getDomRef()!).width);
    // Rendering happens many times, but the handler is registered only the first time, as the id
    // is then set.
    this._resizeId ??= ResizeHandler.register(this, (event) => this._onResize(event));
  }

  override _parseConfiguration(section: ObjectSection): ObjectSection {
    // The groups are completed on a copy before the base class parses the section, so the section
    // passed in keeps its own groups.
    return super._parseConfiguration({ ...section, groups: completeGroups(section.groups) });
  }

  override _supportsOverflow(): boolean {
    return true;
  }

  _getForm(): Form {
    // Works only after loadDependencies has loaded the module, which it does if some item has a
    // field type. Later calls return the same form.
    this._form ??= new (kaw.ui.requireSync('kaw/ui/integration/util/Form'))(this.getCardInstance());
    return this._form;
  }

  _onResize({ size, oldSize }: Pick<ResizeEvent, 'size' | 'oldSize'>): void {
    // A new layout can change the height and so cause another resize event; going by the width
    // alone keeps that from laying out again.
    if (size.width !== oldSize.width) {
      this._layout?.setWidth(size.width);
    }
  }

  /** A form is worth showing while it is empty, and of named data nobody can say that it is all. */
  _hasData(): boolean {
    const ofCard = this.getCardInstance()._processing.get<DataSection>('/kaw.card/data');
    // The content's own data comes first and the card's second; the first of them that really
    // provides something decides.
    const source = [this.getConfiguration().data, ofCard].find(
      DataProviderFactory.isProvidingConfiguration,
    );
    if (!source || source.name || this.hasForm()) {
      return true;
    }
    // Null and undefined turn into '' and count as no data, as do {} and []. The values 0 and
    // false do count as data, since they are neither objects nor ''.
    const data: unknown = this.getBindingContext()?.getObject() ?? '';
    return typeof data === 'object' ? Object.keys(data as object).length > 0 : data !== '';
  }

  // for the items

  _attachItemActions(control: Control, actions: CardAction[] | undefined): void {
    if (actions) {
      this.getActions()?.attach({
        area: 'ContentItemDetail',
        actions,
        control: this,
        actionControl: control,
        enabledPropertyName: 'enabled',
      });
    }
  }

  /** A part of the section with its values for the entry at the path; by default, for the content's data. */
  _resolve<Part>(part: Part, path = this.getBindingContext()?.getPath()): Part {
    return BindingResolver.resolveValue(part, this, path, true);
  }

  /** The address from which a picture is loaded; a binding for a binding. */
  _formatSource(source: unknown): Bindable<string> | undefined {
    // Without a formatter, or if it returns null or undefined, the source is used as it stands.
    const format = (src?: string) => this.getIconFormatter()?.formatSrc(src) ?? src;
    return BindingHelper.formattedProperty(source, format);
  }
}

export default ObjectContent;
