/*
 * Spreads one percentage over groups of shapes and keeps colour, label and accessible text in step
 * with it. A new value is divided by weight, then the groups animate one after another in a chain
 * of promises. Each step of a group reports back through _valueShown, which works out the total
 * now visible and from it the threshold colour and the label. Two values are thus in play: the
 * shapes and the label follow the visible one, while the ARIA attributes give the target at once.
 */
import '../library.ts';
import Log from '../../../../base/Log.ts';
import ariaAssociations from '../../../../m/shared/ariaAssociations.ts';
import { Text } from '../../../../m/Text.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import cssTypes from '../../../../ui/core/cssTypes.ts';
import type { EventDelegate } from '../../../../ui/core/Element.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import getText from '../util/getText.ts';
import type { DiscreteThreshold } from './DiscreteThreshold.ts';
import type { PropertyThreshold } from './PropertyThreshold.ts';
import type { ShapeGroup } from './ShapeGroup.ts';
import StatusIndicatorRenderer from './StatusIndicatorRenderer.ts';
import ThemingUtil from './util/ThemingUtil.ts';

/**
 * The new value is a percentage of the group itself, from 0 to 100, not its part of the total.
 */
interface GroupValue {
  group: ShapeGroup;
  newValue: number;
}

const PATH = 'kaw.suite.ui.commons.statusindicator';
const DUPLICATE =
  'in thresholds aggregation. The last threshold from them has the highest priority';

/** Shows a percentage by filling shapes. Groups of them fill one after another. */
export class StatusIndicator extends Control {
  static {
    declareClass(this, `${PATH}.StatusIndicator`, {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          value: { type: 'float', group: 'Data', defaultValue: 0 },
          size: { type: `${PATH}.SizeType`, group: 'Appearance', defaultValue: 'None' },
          width: { type: 'kaw.ui.core.CSSSize', group: 'Appearance', defaultValue: null },
          height: { type: 'kaw.ui.core.CSSSize', group: 'Appearance', defaultValue: null },
          /** The part of the plane in which the shapes lie: "x y width height". */
          viewBox: { type: 'string', group: 'Appearance', defaultValue: null },
          showLabel: { type: 'boolean', group: 'Appearance', defaultValue: false },
          labelPosition: {
            type: `${PATH}.LabelPositionType`,
            group: 'Appearance',
            defaultValue: 'Right',
          },
        },
        defaultAggregation: 'groups',
        aggregations: {
          groups: { type: `${PATH}.ShapeGroup`, multiple: true },
          propertyThresholds: { type: `${PATH}.PropertyThreshold`, multiple: true },
          discreteThresholds: { type: `${PATH}.DiscreteThreshold`, multiple: true },
          label: { type: 'kaw.m.Text', multiple: false },
        },
        associations: { ariaLabelledBy: ariaAssociations.ariaLabelledBy },
        events: { press: {} },
      },
      renderer: StatusIndicatorRenderer,
    });
  }

  /**
   * Made on first need and kept, so it is there again if the label of the application is removed.
   */
  declare _defaultLabel: Text | undefined;
  /**
   * Identifies the latest run; an older one sees that it is no longer this one and stops.
   */
  declare _currentAnimation: Promise<unknown> | undefined;
  /** Of the range in which the shown value lies. */
  declare _shownColor: string | undefined;
  declare _labelColor: string | undefined;
  /** The label's own rendering takes the colour away. */
  declare _labelPainter: EventDelegate;

  constructor(...args: Arguments<StatusIndicator>) {
    super(...args);
  }

  override init(): void {
    this._labelPainter = { onAfterRendering: () => this._paintLabel() };
  }

  override onBeforeRendering(): void {
    if (this.getShowLabel()) {
      // Removed first, so that repeated renderings do not register the painter twice.
      this.getLabel().removeDelegate(this._labelPainter).addDelegate(this._labelPainter);
    }
  }

  override onAfterRendering(): void {
    // Without groups no step would report back, and the label would stay without its text.
    this._valueShown();
    this._propagateValueToGroups();
  }

  /** Its colours are written out. */
  override onThemeChanged(): void {
    this.invalidate();
  }

  override ontap(event: ControlEvent): void {
    // Without a listener the event stays unmarked for the controls around this one.
    if (this.hasListeners('press')) {
      event.setMarked();
      this.firePress();
    }
  }

  setValue(value: number): this {
    // Rendering is suppressed so that the present drawing stays and can animate from what it
    // shows.
    this.setProperty('value', value, true);
    // Before the first rendering the property is enough: onAfterRendering starts the filling.
    if (this.getDomRef()) {
      this._propagateValueToGroups();
    }
    return this;
  }

  // groups

  /** Those in front fill up before the others get anything. */
  _computeGroupValueDistribution(): GroupValue[] {
    // With weights 1 and 3 and a value of 40, the shares are 0.25 and 0.75. The first group takes
    // 25 and is full, 15 are left, and the second gets 15 / 0.75 = 20.
    const groups = this.getGroups();
    const total = groups.reduce((sum, group) => sum + group.getWeight(), 0);
    let rest = this.getValue();

    return groups.map((group) => {
      // A weight of 0 gives a share of 0, which the next line catches before it would divide by
      // it.
      const share = total > 0 ? group.getWeight() / total : 0;
      const value = rest <= 0 || share === 0 ? 0 : rest >= 100 * share ? 100 : rest / share;
      rest -= value * share;
      return { group, newValue: Math.round(value * 1000) / 1000 };
    });
  }

  /**
   * Each waits for the one before; emptying begins at the end. What is left of a former run is dropped:
   * the two may go in opposite directions, and the former value would come last.
   */
  _propagateValueToGroups(): Promise<unknown> {
    const isSmall = this.getSize() === 'Small';
    const values = this._computeGroupValueDistribution();
    // One falling group is enough to turn the order round. With two equal groups going from 100 to
    // 30, the second empties first, then the first falls to 60.
    const isFalling = values.some(({ group, newValue }) => newValue < group._displayedValue);
    this._updateAccessibilityDOM();

    // The callbacks run only after this method has returned, so both "run" and _currentAnimation
    // are set when the first of them compares the two.
    const run: Promise<unknown> = (isFalling ? values.toReversed() : values).reduce(
      // biome-ignore lint/suspicious/noExplicitAny: nobody reads what the promise brings
      (before: Promise<any>, { group, newValue }) =>
        before.then((result) => {
          if (result?.cancelled || this._currentAnimation !== run) {
            Log.debug('Group animation cancelled.');
            // Handing the result on makes the remaining groups of the chain skip as well.
            return result ?? { cancelled: true };
          }
          // A destroyed group is passed over, and the chain goes on with the next.
          return group.bIsDestroyed ? undefined : group._setValue(newValue, isSmall);
        }),
      Promise.resolve(),
    );
    this._currentAnimation = run;
    return run;
  }

  /** On the way to the value, what shows is another. The values of groups are rounded. */
  _getShownValue(): number {
    // The mean of the groups by weight, the reverse of the distribution: 100 and 20 with weights 1
    // and 3 give 160 / 4 = 40.
    const groups = this.getGroups();
    const total = groups.reduce((sum, group) => sum + group.getWeight(), 0);
    const shown = groups.reduce((sum, one) => sum + one._displayedValue * one.getWeight(), 0);
    // Two decimals absorb the rounding of the groups. With weights 3 and 4, a value of 10 puts the
    // first at 23.333, which makes 9.99986; without rounding the label would say 9%.
    return total > 0 ? Math.round((100 * shown) / total) / 100 : 0;
  }

  /** A value that enters another range changes the colour of all groups, also of those that are full. */
  _valueShown(): void {
    const color = this._getThresholdColor();
    // Drawing all groups at each step would be waste while the colour stays the same. _draw does
    // not report back here, so this cannot loop.
    if (color !== this._shownColor) {
      this._shownColor = color;
      for (const group of this.getGroups()) {
        group._draw();
      }
    }
    if (this.getShowLabel()) {
      this._setValueToLabel(this._getShownValue());
    }
  }

  // thresholds

  addPropertyThreshold(threshold: PropertyThreshold): this {
    // Equal ends are reported because just one of them can take effect in the lookup.
    if (this.getPropertyThresholds().some((one) => one.getToValue() === threshold.getToValue())) {
      Log.fatal(`There are two or more property thresholds with the same toValue ${DUPLICATE}`);
    }
    return this.addAggregation('propertyThresholds', threshold, true);
  }

  addDiscreteThreshold(threshold: DiscreteThreshold): this {
    if (this.getDiscreteThresholds().some((one) => one.getValue() === threshold.getValue())) {
      Log.fatal(`There are two or more discrete thresholds with the same value ${DUPLICATE}`);
    }
    return this.addAggregation('discreteThresholds', threshold, true);
  }

  /** The range of a threshold ends with its value. Of equal ones the last counts. */
  _getPropertyThresholdForValue(value: number): PropertyThreshold | undefined {
    // The sort is stable, so reversing first puts the later of two equal ones in front. With ends
    // at 30 and 70, a value of 30 belongs to the first, 30.5 to the second, and 80 to none.
    return this.getPropertyThresholds()
      .toReversed()
      .toSorted((a, b) => a.getToValue() - b.getToValue())
      .find((threshold) => value <= threshold.getToValue());
  }

  /** The highest that the value has reached. */
  _getDiscreteThresholdForValue(value: number): DiscreteThreshold | undefined {
    // With levels 20 and 60, a value of 59 has reached 20, and 10 has reached none. Of equal
    // levels the one added last is found.
    return this.getDiscreteThresholds()
      .toSorted((a, b) => a.getValue() - b.getValue())
      .findLast((threshold) => threshold.getValue() <= value);
  }

  /** The colour for what shows, where thresholds decide. */
  _getThresholdColor(): string | undefined {
    return this._getPropertyThresholdForValue(this._getShownValue())?._getCssFillColor();
  }

  // texts

  getLabel(): Text {
    // A label set from outside goes before the default one.
    const own: Text | null = this.getAggregation('label');
    if (!own && !this._defaultLabel) {
      this._defaultLabel = new Text(this.getId('label'));
      this.addDependent(this._defaultLabel);
    }
    return own ?? this._defaultLabel!;
  }

  _setValueToLabel(value: number): void {
    const label = this.getLabel();
    const threshold = this._getPropertyThresholdForValue(value);
    // Outside all ranges the label turns neutral, while a shape falls back to its own fill colour.
    this._labelColor = threshold?._getCssFillColor() ?? ThemingUtil.resolveColor('Neutral');
    // Rounded down, so 99.6 reads "99%" and "100%" appears only when everything is full.
    label.setText(`${Math.floor(value)}%`);
    // Colours a label that is already in the page; its own later renderings are covered by the
    // delegate.
    this._paintLabel();
  }

  private _paintLabel(): void {
    const element = this.getLabel().getDomRef() as HTMLElement | null;
    if (element && this._labelColor) {
      // Anything that is not a CSS colour clears the inline style.
      element.style.color = cssTypes.isColor(this._labelColor) ? this._labelColor : '';
    }
  }

  _updateAccessibilityDOM(): void {
    const root = this.getDomRef();
    // Set once for each run and with the target, so that the steps in between are not written out.
    root?.setAttribute('aria-valuenow', String(this.getValue()));
    root?.setAttribute('aria-valuetext', this._createValueTextMessage(this.getValue()));
  }

  _createValueTextMessage(value: number): string {
    const reached = this._getDiscreteThresholdForValue(value);
    // Below all levels the lowest one gives the name: with 20 and 60, a value of 10 is below the
    // first, and 45 is above it.
    const lowest = this.getDiscreteThresholds().toSorted((a, b) => a.getValue() - b.getValue())[0];
    const level = (reached ?? lowest)?.getAriaLabel();
    const color = this._getPropertyThresholdForValue(value)?.getAriaLabel();
    const place = level ? `_${reached ? 'ABOVE' : 'BELOW'}_THRESHOLD` : '';
    const key = `STATUS_INDICATOR_VALUE${place}${color ? '_COLOR' : ''}`;
    // Absent texts are dropped, so the colour moves up to second place when there is no level, and
    // the message of each key must number its placeholders accordingly. A value of 0 stays, being
    // the text "0".
    return getText(key, [String(value), level, color].filter((text) => !!text) as string[]);
  }
}
export default StatusIndicator;
