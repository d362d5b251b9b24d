/**
 * The settings of the active tool, beside the picture. Narrow containers show the lists and sliders; what
 * is typed, and the panel's own button, is left out there by the style sheet.
 */
import { Button } from '../../../../../m/Button.ts';
import { FlexBox } from '../../../../../m/FlexBox.ts';
import { Input } from '../../../../../m/Input.ts';
import { Label } from '../../../../../m/Label.ts';
import type { List } from '../../../../../m/List.ts';
import type { ListItemBase } from '../../../../../m/ListItemBase.ts';
import { SegmentedButton } from '../../../../../m/SegmentedButton.ts';
import { SegmentedButtonItem } from '../../../../../m/SegmentedButtonItem.ts';
import { Slider } from '../../../../../m/Slider.ts';
import type { EventOf } from '../../../../../ui/base/declared.ts';
import type { Control } from '../../../../../ui/core/Control.ts';
import { InvisibleText } from '../../../../../ui/core/InvisibleText.ts';
import { IntegerType } from '../../../../../ui/model/type/Integer.ts';
import { FileUploader } from '../../../../../ui/unified/FileUploader.ts';
import type { ImageEditorContainerTool } from '../../library.ts';
import getText from '../../util/getText.ts';
import withTexts from '../../util/withTexts.ts';
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import canvasSize from '../picture/canvasSize.ts';
import { GridLists } from './GridLists.ts';
import numberChecks, { type Limits, type NumberEvent } from './numberChecks.ts';
import viewData, { type CropType, type TransformType } from './viewData.ts';

const CLASS = 'kawSuiteUiCommonsImageEditorContainer';

const { RATIOS } = viewData;
/**
 * Each of the two type paths drives both the selected type button and, through only(), which
 * controls are visible.
 */
const TRANSFORM_TYPE = '/transform/selectedTypeKey';
const CROP_TYPE = '/crop/selectedTypeKey';

/** A number of the view model that the user can change. */
interface NumberSetting {
  /** The id of its label ends so. */
  suffix: string;
  text: string;
  /**
   * It is also the stem for the value state, unless statePath replaces it: /transform/width leads
   * to /transform/widthValueState and /transform/widthValueStateText.
   */
  path: string;
  /** Where its value state is, if that doesn't begin as the path does. */
  statePath?: string;
  /**
   * Shown beside the input; without it the field shows px. It may be a binding, as for the
   * filters.
   */
  unit?: string;
  /**
   * Asked anew at each change, so the limits may depend on the current state of the model.
   */
  getLimits(): Limits;
  /**
   * Gets the number that numberChecks.accept returns, not the raw value of the event.
   */
  onAccept(value: number): void;
}

const { WIDTH_MIN, WIDTH_MAX, HEIGHT_MIN, HEIGHT_MAX } = canvasSize.LIMITS;

/**
 * The canvas limits grouped by side, so that a size field can look up its own by name.
 */
const SIZES: Record<'width' | 'height', Limits> = {
  width: { min: WIDTH_MIN, max: WIDTH_MAX },
  height: { min: HEIGHT_MIN, max: HEIGHT_MAX },
};

/** In degrees. */
const ANGLES: Limits = { min: -180, max: 180 };

interface SliderSetting extends NumberSetting {
  /** As texts, they are bindings. */
  min: number | `{${string}}`;
  max: number | `{${string}}`;
}

export class OptionsPanel {
  readonly _container: ImageEditorContainer;
  /**
   * The tools also mark their entries through this, so a list's path must be the same here and
   * there.
   */
  readonly lists: GridLists;
  readonly box: FlexBox;
  /** What the box shows for each tool. It is made once. */
  readonly _contents = new Map<ImageEditorContainerTool, Control[]>();

  constructor(container: ImageEditorContainer) {
    this._container = container;
    this.lists = new GridLists(container);
    this.box = new FlexBox({ renderType: 'Bare', direction: 'Column' })
      .addStyleClass(`${CLASS}Panel`)
      .setModel(container._model);
    // As a dependent the box is destroyed with the container, but that covers just the controls
    // that are in it at the time.
    container.addDependent(this.box);
  }

  destroy(): void {
    this.lists.destroy();
    // The box holds the controls of one tool at most. Those of the other tools have no parent then
    // and would outlive the panel if they were not destroyed here.
    for (const control of [...this._contents.values()].flat()) {
      control.destroy();
    }
  }

  /** Without a tool the panel is empty. */
  show(tool?: ImageEditorContainerTool): void {
    // Removing the items doesn't destroy them, so a tool that is shown again gets the same
    // controls back with their state.
    this.box.removeAllItems();
    for (const control of tool ? this.getContent(tool) : []) {
      this.box.addItem(control);
    }
  }

  /** Of the list that the user sees: the selected item, or else the first. */
  getCurrentItem(): ListItemBase | undefined {
    // The controls of the other types stay in the box but are invisible, hence the check. For the
    // type Rotate no list is visible, and the result is undefined.
    const list = this.box
      .getItems()
      .find((item): item is List => item.isA('kaw.m.List') && item.getVisible());
    return list?.getSelectedItem() ?? list?.getItems()[0];
  }

  getContent(tool: ImageEditorContainerTool): Control[] {
    // The method is found by the tool's name: Crop leads to _createCropContent. A further tool
    // therefore needs a method named in this way.
    const content = this._contents.get(tool) ?? this[`_create${tool}Content`]();
    this._contents.set(tool, content);
    return content;
  }

  _createTransformContent(): Control[] {
    const container = this._container;
    const sizes = this.lists.get('/transform/resizes', this.lists.createRectangleItem, (item) => {
      const { width, height, relative } = entryOf(item);
      container._setSize(width, height, relative);
    });
    const flips = this.lists.get('/transform/flips', this.lists.createRectangleItem, (item) =>
      container._tools.Transform.flip(entryOf(item)),
    );
    // One setting serves both sliders and the field, so all three show /transform/rotate and
    // report to the same handler. The spread limits bound the sliders, while getLimits bounds the
    // check of what is entered.
    const rotation: SliderSetting = {
      suffix: 'rotateValue',
      text: getText('IMGEDITOR_ROTATE_ANGLE'),
      path: '/transform/rotate',
      unit: '°',
      ...ANGLES,
      getLimits: () => ANGLES,
      onAccept: (value) => container._tools.Transform.rotate(value),
    };
    // The side's name yields everything else: width gives the label id ending in resize-width, the
    // text key IMGEDITOR_WIDTH, the path /transform/width and the limits SIZES.width.
    const sizeField = (dimension: 'width' | 'height') =>
      this._createField({
        suffix: `resize-${dimension}`,
        text: getText(`IMGEDITOR_${dimension.toUpperCase()}`),
        path: `/transform/${dimension}`,
        getLimits: () => SIZES[dimension],
        onAccept: (value) => container._tools.Transform.setSide(dimension, value),
      });
    const types: Record<TransformType, string> = {
      Resize: getText('IMGEDITOR_RESIZE'),
      Rotate: getText('IMGEDITOR_ROTATE'),
      Flip: getText('IMGEDITOR_FLIP'),
    };

    // The order here is the order on the screen. All types are present at once, and only() leaves
    // visible those of the selected type; Flip has an area without fields just for its apply
    // button.
    return [
      this._createTypes('IMGEDITOR_PANEL_TRANSFORM', TRANSFORM_TYPE, types, (key) =>
        container._setTransformTypeByKey(key),
      ),
      only(this._createMobileSlider(rotation), TRANSFORM_TYPE, 'Rotate'),
      only(sizes, TRANSFORM_TYPE, 'Resize'),
      only(flips, TRANSFORM_TYPE, 'Flip'),
      only(
        this._createArea([...sizeField('width'), ...sizeField('height')]),
        TRANSFORM_TYPE,
        'Resize',
      ),
      only(
        this._createArea([this._createSlider(rotation), ...this._createField(rotation)]),
        TRANSFORM_TYPE,
        'Rotate',
      ),
      only(this._createArea([]), TRANSFORM_TYPE, 'Flip'),
    ];
  }

  _createCropContent(): Control[] {
    const container = this._container;
    const { createRectangleItem, createEllipseItem } = this.lists;
    const list = (type: CropType) => {
      // A custom shape uses the rectangle factory too, so its entries are drawn as rectangles
      // unless they have an icon.
      const factory = type === 'Ellipse' ? createEllipseItem : createRectangleItem;
      const choose = (item: ListItemBase) => container._tools.Crop.choose(entryOf(item));
      return only(this.lists.get(RATIOS[type], factory, choose), CROP_TYPE, type);
    };
    // Made ahead of the area, because the label needs the switch for its labelFor.
    const scaleSwitch = container._toolbars.createScaleSwitch(container.getId('scaleSwitch'));
    const types: Record<CropType, string> = {
      Rectangle: getText('IMGEDITOR_CROP_RECTANGLE'),
      Ellipse: getText('IMGEDITOR_CROP_ELLIPSE'),
      CustomShape: getText('IMGEDITOR_CROP_CUSTOM_SHAPE'),
    };

    return [
      this._createTypes('IMGEDITOR_PANEL_CROP', CROP_TYPE, types, (key) =>
        container._setCropTypeByKey(key),
      ),
      only(this._createShapeContent(), CROP_TYPE, 'CustomShape'),
      list('Rectangle'),
      list('Ellipse'),
      list('CustomShape'),
      this._createArea([
        ...this._createCropField('width'),
        ...this._createCropField('height'),
        withTexts(new Label({ labelFor: scaleSwitch }), { text: 'IMGEDITOR_SCALE_CROP_AREA' }),
        scaleSwitch,
      ]),
    ];
  }

  _createFilterContent(): Control[] {
    const entry = '/filter/selectedFilter';
    // The paths run through the selected entry, so choosing another filter switches value, unit
    // and limits together. The value state lies outside the entries, at /filter/filterValueState,
    // hence the statePath.
    const value: SliderSetting = {
      suffix: 'filterValue',
      text: getText('IMGEDITOR_FILTER_VALUE'),
      path: `${entry}/value`,
      statePath: '/filter/filter',
      unit: `{${entry}/unit}`,
      min: `{${entry}/min}`,
      max: `{${entry}/max}`,
      // each filter has its own limits
      getLimits: () => this._container._model.getProperty(entry),
      // The entry itself serves as the limits, since it has min and max. It is null while no
      // filter is chosen, which is why the controls are disabled then.
      onAccept: (number) => this._container._tools.Filter.setValue(number),
    };
    // Relies on _createLabelledField returning the label first and the input second.
    const [label, input] = this._createField(value);
    const [slider, mobileSlider] = [this._createSlider(value), this._createMobileSlider(value)];
    for (const control of [slider, mobileSlider, input]) {
      // The selected filter is an object or null, and Boolean turns that into true or false.
      control.bindProperty('enabled', { path: entry, formatter: Boolean });
    }
    return [
      mobileSlider,
      this.lists.get('/filter/filters', this.lists.createFilterItem, (item) =>
        this._container._tools.Filter.choose(entryOf(item)),
      ),
      this._createArea([slider, label, input]),
    ];
  }

  /** Buttons for the types of a tool. The one at the path is selected. */
  _createTypes<Key extends string>(
    nameKey: string,
    path: string,
    texts: Record<Key, string>,
    choose: (key: Key) => void,
  ): Control {
    // The buttons stand in the order in which the keys are written in texts.
    const items = (Object.entries(texts) as [Key, string][]).map(
      ([key, text]) => new SegmentedButtonItem({ key, text }),
    );
    const button = new SegmentedButton({
      ariaLabelledBy: InvisibleText.getStaticId('kaw.suite.ui.commons', nameKey),
      width: '100%',
      items,
      selectionChange: (event) => choose(event.getParameter('item')!.getKey() as Key),
    }).addStyleClass(`${CLASS}Types`);
    const binding = this._container._model.bindProperty(path);
    // The model decides which button is selected, so a type set by code, not by a press, shows as
    // well. A key without a button clears the selection.
    const select = () =>
      button.setSelectedItem(items.find((item) => item.getKey() === binding.getValue()) ?? null);
    binding.attachChange(select);
    // The change event reports later changes only, so the first selection has to be made by hand.
    select();
    return button;
  }

  /** The file picker for a shape of the user's own. */
  _createShapeContent(): Control {
    const uploader = new FileUploader(this._container.getId('customFile'), {
      mimeType: ['image/*'],
      width: '100%',
      change: (event) => {
        // The list of files can be missing or empty, for instance after a cancelled choice; the
        // present shape then stays.
        const file = event.getParameter('files')?.[0];
        if (file) {
          this._container._tools.Crop.setShape(file);
        }
      },
    });
    const text = getText('IMGEDITOR_CROP_CUSTOM_FILE');
    return createColumn([new Label({ text, labelFor: uploader }), uploader]).addStyleClass(
      `${CLASS}PanelAreaMobile`,
    );
  }

  /** What stands below the lists, with a button that commits the preview. */
  _createArea(controls: Control[]): Control {
    const apply = withTexts(
      new Button({
        width: '50%',
        // The same call serves every area, so the button needs no knowledge of the tool it belongs
        // to.
        press: () => this._container._applyPreview(),
      }),
      { text: 'IMGEDITOR_APPLY' },
    );
    return createColumn([...controls, apply]);
  }

  _createSlider(setting: SliderSetting): Slider {
    // The value is bound one way, so dragging doesn't write to the model by itself; the number
    // goes through _check and the setting's handler first. The label is referred to by id alone,
    // which lets a slider be made before the field that creates the label.
    return new Slider({
      min: setting.min,
      max: setting.max,
      value: { path: setting.path, mode: 'OneWay' },
      progress: true,
      ariaLabelledBy: this._container.getId(setting.suffix),
      liveChange: (event) => this._check(setting, event),
    });
  }

  _createMobileSlider(setting: SliderSetting): Slider {
    // A second slider on the same setting, so both stay in step through the model; the style class
    // tells them apart.
    return this._createSlider(setting)
      .setShowAdvancedTooltip(true)
      .addStyleClass(`${CLASS}MobileSlider`);
  }

  _createField(setting: NumberSetting): Control[] {
    const change = (event: NumberEvent) => this._check(setting, event);
    return this._createLabelledField(setting, change);
  }

  /** The limits of the crop area depend on the picture. */
  _createCropField(dimension: 'width' | 'height'): Control[] {
    // The setting leaves out limits and handler, as numberChecks.onCropSizeChange takes over both
    // the check and what follows from it.
    return this._createLabelledField(
      {
        suffix: `crop-${dimension}`,
        text: getText(`IMGEDITOR_${dimension.toUpperCase()}`),
        path: `/crop/${dimension}`,
      },
      (event) => numberChecks.onCropSizeChange(this._container, dimension, event),
    );
  }

  _createLabelledField(
    {
      suffix,
      text,
      path,
      statePath = path,
      unit = 'px',
    }: Omit<NumberSetting, 'getLimits' | 'onAccept'>,
    change: (event: EventOf<Input, 'change'>) => void,
  ): Control[] {
    const label = new Label(this._container.getId(suffix), { text });
    // The value is bound one way, so typed text reaches the model only through the change handler.
    // Grouping is off because a number input can't take separators: 12000 must be written as
    // "12000", not "12,000".
    const input = new Input({
      type: 'Number',
      textAlign: 'Right',
      width: '5.9375rem',
      fieldWidth: '4.375rem',
      description: unit,
      value: { path, mode: 'OneWay', type: new IntegerType({ groupingEnabled: false }) },
      valueState: `{${statePath}ValueState}`,
      valueStateText: `{${statePath}ValueStateText}`,
      ariaLabelledBy: label,
      change,
    });
    return [label, input];
  }

  _check(setting: NumberSetting, event: NumberEvent): void {
    // The limits are fetched at the time of the event, then accept checks the input against them,
    // and its result goes on to the tool. Sliders and fields share this path.
    setting.onAccept(numberChecks.accept(this._container, setting.getLimits(), event));
  }
}

function entryOf(item: ListItemBase) {
  // The item must come from a list bound to the view model, because the entry is taken from its
  // binding context.
  return item.getBindingContext()!.getObject();
}

function createColumn(items: Control[]): FlexBox {
  return new FlexBox({ renderType: 'Bare', direction: 'Column', items }).addStyleClass(
    `${CLASS}PanelArea`,
  );
}

/** Shows the control only for one type of the tool. */
function only<Shown extends Control>(control: Shown, path: string, type: string): Shown {
  // The formatter runs again whenever the type at the path changes, so the control appears and
  // disappears by itself: one made for Rotate hides once the key is Flip. bindProperty returns the
  // control, which allows the call to be used inline.
  return control.bindProperty('visible', { path, formatter: (key: string) => key === type });
}

export default OptionsPanel;
