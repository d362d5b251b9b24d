/*
 * Extends the standard list item with an avatar, an info status, rows of attributes, a micro chart
 * and an actions strip. Before rendering, the item copies its current properties into the hidden
 * avatar and status, which are created at first need and then kept. The renderer asks the same
 * `_shows…` methods what to draw, so preparation and output agree. The static methods answer such
 * questions for an item template, by resolving its bindings against a control's models. Static and
 * instance line counts both end in `countLines`, so a template and an item are counted by one
 * rule.
 */
import '../library.ts';
import type { ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import type { Avatar } from '../../../m/Avatar.ts';
import type { ObjectStatus as MobileStatus } from '../../../m/ObjectStatus.ts';
import { StandardListItem } from '../../../m/StandardListItem.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Event } from '../../base/Event.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Control } from '../../core/Control.ts';
import itemParts from '../cards/list/itemParts.ts';
import type { ItemSection } from '../cards/list/sections.ts';
import { IconFormatter } from '../formatters/IconFormatter.ts';
import BindingResolver from '../util/BindingResolver.ts';
import ListContentItemRenderer from './ListContentItemRenderer.ts';
import type { ObjectStatus } from './ObjectStatus.ts';

/**
 * Describes what a placeholder has to leave room for; `attributesLength` counts the attributes
 * that are shown, not the rows they fill.
 */
export interface PlaceholderInfo {
  hasIcon: boolean;
  hasDescription: boolean;
  attributesLength: number;
  hasChart: boolean;
  hasActionsStrip: boolean;
}

/** An item of a list card: beside its texts it has attributes, a micro chart and actions. */
export class ListContentItem extends StandardListItem {
  static {
    declareClass(this, 'kaw.ui.integration.controls.ListContentItem', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          descriptionVisible: { type: 'boolean', defaultValue: true },

          iconAlt: { type: 'string', defaultValue: '' },
          iconDisplayShape: { type: 'kaw.m.AvatarShape', defaultValue: 'Square' },
          iconFitType: { type: 'kaw.m.AvatarImageFitType', defaultValue: 'Cover' },
          iconInitials: { type: 'string', defaultValue: '' },
          /** By default it follows the number of lines. */
          iconSize: { type: 'kaw.m.AvatarSize', defaultValue: null },
          iconBackgroundColor: { type: 'kaw.m.AvatarColor', defaultValue: null },
          iconVisible: { type: 'boolean', defaultValue: true },

          /** There is a place for the info, even while its text is empty. */
          hasInfo: { type: 'boolean', defaultValue: false },
          infoVisible: { type: 'boolean', defaultValue: true },
          showInfoStateIcon: { type: 'boolean', defaultValue: false },
          customInfoStatusIcon: { type: 'kaw.ui.core.URI', defaultValue: '' },

          attributesLayoutType: {
            type: 'kaw.ui.integration.AttributesLayoutType',
            defaultValue: 'TwoColumns',
          },
        },
        aggregations: {
          attributes: { type: 'kaw.m.ObjectStatus', multiple: true, singularName: 'attribute' },
          microchart: { type: 'kaw.ui.integration.controls.Microchart', multiple: false },
          actionsStrip: { type: 'kaw.ui.integration.controls.ActionsStrip', multiple: false },
          _avatar: { type: 'kaw.m.Avatar', multiple: false, visibility: 'hidden' },
          _objectStatus: {
            type: 'kaw.ui.integration.controls.ObjectStatus',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: ListContentItemRenderer,
    });
  }

  constructor(...args: Arguments<ListContentItem>) {
    super(...args);
  }

  /** What the items of a template will have, as far as the control's models tell. */
  static getPlaceholderInfo(template: ItemSection | undefined, control: Control): PlaceholderInfo {
    // A missing template gives false for each flag and 0 attributes.
    const { icon, description, attributes, chart } = template ?? {};
    return {
      hasIcon: isShown(icon, control),
      hasDescription: !!description,
      attributesLength: countShown(attributes, control),
      hasChart: !!chart,
      hasActionsStrip: ListContentItem.hasActionsStrip(template, control),
    };
  }

  static hasActionsStrip(template: ItemSection | undefined, control: Control): boolean {
    const strip = template?.actionsStrip;
    // A strip counts only if at least one of its items is visible for this control, which the
    // strip class itself decides.
    return !!strip && itemParts.getActionsStrip().hasVisibleTemplateItems(strip, control);
  }

  static getLinesCount(template: ItemSection, control: Control): number {
    // The layout type may be a binding, so it is resolved before the comparison in `countLines`. A
    // template without one counts as two columns, as the property's default does.
    const { description, attributes, attributesLayoutType, chart } = template;
    return countLines(
      isShown(description, control),
      countShown(attributes, control),
      resolve(attributesLayoutType, control),
      isShown(chart, control),
    );
  }

  getLinesCount(): number {
    // Works on the item's present values, so the result can change between renderings, for
    // instance when an attribute is hidden. The avatar's default size and the item's CSS class
    // both depend on it.
    return countLines(
      this._showsDescription(),
      this._getVisibleAttributes().length,
      this.getAttributesLayoutType(),
      !!this.getMicrochart()?.getVisible(),
    );
  }

  override getContentAnnouncement(bundle: ResourceBundle): string {
    // Empty parts are dropped before joining, so no stray separators are read out: title "A" and
    // info "B" with nothing else give "A . B".
    return [
      this.getTitle(),
      this.getDescription(),
      this.getInfo(),
      this._describeInfoState(bundle),
      ...this._getVisibleAttributes().map(
        (attribute) => attribute.getAccessibilityInfo().description,
      ),
      this.getMicrochart()?.getChart()?.getTooltip_AsString(),
    ]
      .filter(Boolean)
      .join(' . ')
      .trim();
  }

  /** The lines are dealt anew when an attribute comes into view or leaves it. */
  addAttribute(attribute: MobileStatus): this {
    // Detaching first keeps a single listener when the same attribute is added again; otherwise
    // one change would invalidate the item several times.
    attribute.detachEvent('_change', onAttributeChange).attachEvent('_change', onAttributeChange);
    return this.addAggregation('attributes', attribute);
  }

  /** The inner controls take the item's values now, so that they follow an item that is used again. */
  override onBeforeRendering(): void {
    if (this._showsIcon()) {
      this._getAvatar()
        .setSrc(this.getIcon())
        .setDisplayShape(this.getIconDisplayShape())
        .setDisplaySize(this.getIconSize() ?? (this.getLinesCount() === 1 ? 'XS' : 'S'))
        .setInitials(this.getIconInitials())
        .setBackgroundColor(this.getIconBackgroundColor())
        .setImageFitType(this.getIconFitType())
        .setTooltip(this.getIconAlt());
    }
    // The status is filled, and thereby created, only when it will be drawn; items without info
    // never load its class.
    if (this._showsInfo()) {
      this._getObjectStatus()
        .setText(this.getInfo())
        .setState(this.getInfoState())
        .setShowStateIcon(this.getShowInfoStateIcon())
        .setIcon(this.getCustomInfoStatusIcon());
    }
  }

  /**
   * The class is loaded when the first avatar is needed. The instance stays in the hidden
   * aggregation, so later renderings update it instead of making another.
   */
  override _getAvatar(): Avatar {
    let avatar = this.getAggregation('_avatar');
    if (!avatar) {
      avatar = new (kaw.ui.requireSync('kaw/m/Avatar'))().addStyleClass('kawFCardIcon');
      this.setAggregation('_avatar', avatar, true);
    }
    return avatar;
  }

  _getObjectStatus(): ObjectStatus {
    let status = this.getAggregation('_objectStatus');
    if (!status) {
      status = new (kaw.ui.requireSync('kaw/ui/integration/controls/ObjectStatus'))();
      this.setAggregation('_objectStatus', status, true);
    }
    return status;
  }

  /**
   * The source for hidden icons suppresses the avatar even if there are initials. Apart from that,
   * either a source or initials will do.
   */
  _showsIcon(): boolean {
    const src = this.getIcon();
    return (
      this.getIconVisible() &&
      src !== IconFormatter.SRC_FOR_HIDDEN_ICON &&
      !!(src || this.getIconInitials())
    );
  }

  /**
   * The text itself is not asked, so an empty info keeps its place in the title line.
   */
  _showsInfo(): boolean {
    return this.getHasInfo() && this.getInfoVisible();
  }

  _showsDescription(): boolean {
    return !!this.getDescription() && this.getDescriptionVisible();
  }

  /**
   * Rows, line count and announcement all start from this list, so a hidden attribute leaves no
   * gap in any of them.
   */
  _getVisibleAttributes() {
    return this.getAttributes().filter((attribute) => attribute.getVisible());
  }
}

export default ListContentItem;

/**
 * Other changes of an attribute are left to the attribute itself. Visibility concerns the whole
 * item, because the rows and the line count in its CSS class have to be worked out again. An
 * attribute without a parent is ignored.
 */
function onAttributeChange(event: Event<{ name: string }, MobileStatus>): void {
  if (event.getParameter('name') === 'visible') {
    event.getSource().getParent()?.invalidate();
  }
}

function countLines(
  hasDescription: boolean,
  attributes: number,
  layout: unknown,
  hasChart: boolean,
): number {
  // Two attributes share a line unless the layout is OneColumn, and an odd last one takes a line
  // of its own. Three attributes with a description and no chart make 1 + 1 + 2 + 0 = 4 lines in
  // two columns, and 5 in one.
  const attributeLines = layout === 'OneColumn' ? attributes : Math.ceil(attributes / 2);
  return 1 + Number(hasDescription) + attributeLines + Number(hasChart);
}

/**
 * A missing list counts as 0.
 */
function countShown(parts: object[] | null | undefined, control: Control): number {
  return parts?.filter((part) => isShown(part, control)).length ?? 0;
}

/** A part is shown unless it says otherwise. */
function isShown(part: object | string | undefined, control: Control): boolean {
  // An object with a `visible` entry is judged by the resolved value of that entry. Anything else,
  // such as a plain text or an object without `visible`, counts as shown if it is truthy.
  return part && typeof part === 'object' && 'visible' in part
    ? !!resolve(part.visible, control)
    : !!part;
}

function resolve(value: unknown, control: ManagedObject): unknown {
  // Relative binding paths start at the control's own binding context; without a context the path
  // is undefined.
  return BindingResolver.resolveValue(value, control, control.getBindingContext()?.getPath());
}
