/** Which controls may move into the overflow area of a toolbar, and what that means for them. */
import Log from '../base/Log.ts';
import type { Control } from '../ui/core/Control.ts';
import type { OverflowToolbarMenuButton } from './OverflowToolbarMenuButton.ts';
import type { ControlConfig, OverflowToolbarConfig } from './overflowToolbar/configs.ts';

/** Classes whose entry counts for their subclasses too; subclasses stand before their bases. */
const BUTTON_CLASSES = [
  'kaw.m.OverflowToolbarButton',
  'kaw.m.OverflowToolbarMenuButton',
  'kaw.m.OverflowToolbarToggleButton',
  'kaw.m.ToggleButton',
  'kaw.m.Button',
];

/**
 * The three date and time pickers share this one array, so changing it in place would change the
 * entry of each of them.
 */
const DATE_SETTINGS = ['enabled', 'value', 'dateValue'];

/**
 * Builds the entry for a class that may overflow. `more` is spread last, so it can add hooks or
 * events, as for `kaw.m.Select`, and would also win over the settings before it. Going through
 * `normalize` gives these entries the same shape as those that a control supplies itself.
 */
const movable = (
  autoCloseEvents: string[],
  propsUnrelatedToSize: string[],
  more?: OverflowToolbarConfig,
) => normalize({ canOverflow: true, autoCloseEvents, propsUnrelatedToSize, ...more });

const OverflowToolbarAssociativePopoverControls = {
  /** For classes that don't say it themselves. */
  _mSupportedControls: new Map<string, ControlConfig>([
    ['kaw.m.Button', movable(['press'], ['enabled', 'type', 'accesskey'])],
    ['kaw.m.ToggleButton', movable(['press'], ['enabled', 'type', 'accesskey', 'pressed'])],
    ['kaw.m.MenuButton', movable(['defaultAction', '_menuItemSelected'], ['enabled', 'type'])],
    [
      'kaw.m.OverflowToolbarMenuButton',
      movable(['defaultAction', '_menuItemSelected'], ['enabled', 'type'], {
        // The code of `OverflowToolbarMenuButton` reads `_bInOverflow` but does not set it, so
        // these two hooks tell it where it is.
        onBeforeEnterOverflow: (button) => setInOverflow(button, true),
        onAfterExitOverflow: (button) => setInOverflow(button, false),
      }),
    ],
    ['kaw.m.CheckBox', movable(['select'], ['enabled', 'selected'])],
    [
      'kaw.m.Select',
      movable(['change'], ['enabled', 'selectedKey', 'selectedItemId'], {
        invalidationEvents: ['_itemsChange'], // it is as wide as its longest item
      }),
    ],
    ['kaw.m.ComboBox', movable([], ['enabled', 'value', 'selectedKey', 'selectedItemId'])],
    ['kaw.m.Input', movable([], ['enabled', 'value'])],
    ['kaw.m.SearchField', movable(['search'], ['enabled', 'value'])],
    ['kaw.m.SegmentedButton', movable(['selectionChange'], ['enabled'])],
    ['kaw.m.StepInput', movable([], ['enabled', 'value'])],
    ['kaw.m.DatePicker', movable([], DATE_SETTINGS)],
    ['kaw.m.DateTimePicker', movable([], DATE_SETTINGS)],
    ['kaw.m.TimePicker', movable([], DATE_SETTINGS)],
    ['kaw.m.DynamicDateRange', movable([], ['enabled', 'value'])],
    ['kaw.m.RadioButton', movable(['select'], ['enabled', 'selected'])],
    ['kaw.m.Text', movable([], [])],
  ]),

  /** Undefined for a control of which nothing is known: it stays in the toolbar. */
  getControlConfig(
    control: Control & { getOverflowToolbarConfig?(): OverflowToolbarConfig },
  ): ControlConfig | undefined {
    // A control with this interface answers for itself. The map is not asked for it, even when the
    // answer is unusable and the result is undefined.
    if (!control.isA('kaw.m.IOverflowToolbarContent')) {
      return this._mSupportedControls.get(this.getControlClass(control));
    }
    const className = control.getMetadata().getName();
    if (typeof control.getOverflowToolbarConfig !== 'function') {
      Log.error(`Required method getOverflowToolbarConfig not implemented by: ${className}`);
      return undefined;
    }
    const config = control.getOverflowToolbarConfig();
    // `typeof null` is 'object' too, so null needs a test of its own; otherwise `normalize` would
    // throw on reading a setting from it.
    if (typeof config !== 'object' || config === null) {
      Log.error(
        `Method getOverflowToolbarConfig implemented, but does not return an object in: ${className}`,
      );
      return undefined;
    }
    return normalize(config);
  },

  getControlClass(control: Control): string {
    // A subclass of a listed button gets the name of the first match: one derived from
    // `kaw.m.ToggleButton` finds the entry with `pressed`, which it would miss if `kaw.m.Button`
    // came first. Other classes go by their exact name, so a subclass of `kaw.m.Input` does not
    // inherit that entry.
    return BUTTON_CLASSES.find((name) => control.isA(name)) ?? control.getMetadata().getName();
  },
};

/**
 * This must stay a function declaration: the map above calls it through `movable` while the module
 * is still loading, which works only because declarations are hoisted.
 */
function normalize(config: OverflowToolbarConfig): ControlConfig {
  // A missing list, or a value that is not an array, becomes an empty list, so a reader can loop
  // over it without a test. The two hooks are passed on as they are and may be undefined.
  const toList = (names: string[] | undefined) => (Array.isArray(names) ? names : []);
  return {
    canOverflow: !!config.canOverflow,
    listenForEvents: toList(config.autoCloseEvents),
    noInvalidationProps: toList(config.propsUnrelatedToSize),
    invalidationEvents: toList(config.invalidationEvents),
    preProcess: config.onBeforeEnterOverflow,
    postProcess: config.onAfterExitOverflow,
  };
}

function setInOverflow(control: Control, isInOverflow: boolean): void {
  const button = control as OverflowToolbarMenuButton;
  // The flag is set before the update, so that `_getShownText` and `_getShownTooltip`, which
  // depend on it, already answer for the new place.
  button._bInOverflow = isInOverflow;
  button._updateButtonControl();
}

export default OverflowToolbarAssociativePopoverControls;
