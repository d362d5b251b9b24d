/*
 * Lets the user switch value axes between an automatic and a fixed range, in a modal dialog
 * centred over a chart. Showing it fills up to two sections from the chart's property tree; OK
 * reads the fields back, compares them with that tree and dispatches AxisScaleChanged if a range
 * differs. The tree and the axis names kept from the last filling link the two halves, and a
 * section belongs to the axis at the same index. The view changes no properties itself: a listener
 * has to apply the update that the event carries.
 */
import { NumberFormat } from '../../../../ui/core/format/NumberFormat.ts';
import jQuery from '../../../../ui/dom/jQuery.ts';
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import Event from '../../common/events/Event.ts';
import LangManager from '../../common/managers/LangManager.ts';
import type { UIConfig } from '../../common/records.ts';
import UIControl from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import pressable from '../../common/utils/pressable.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import openModal from '../../common/views/openModal.ts';

type Wrapped = JQuery<HTMLElement>;

/**
 * The two ends are read from the fields only for a fixed range; an automatic one is read as just {
 * fixedRange: false }.
 */
interface Scale {
  fixedRange: boolean;
  minValue?: number;
  maxValue?: number;
}

const { CHART_PREFIX, COMMON_PREFIX } = CSSConst;
/**
 * Each name groups the two radio buttons of one section. There are as many sections as names, so
 * no more axes than that can be edited at a time.
 */
const GROUPS = ['primaryAxis', 'secondaryAxis'];

/** The keys of the axes' titles. With a second value axis they are numbered. */
const TITLES: Readonly<Record<string, readonly [single: string, numbered: string]>> = {
  xAxis: ['VIZ_CHART_XAXIS_RANGE', 'VIZ_CHART_XAXIS2_RANGE'],
  yAxis: ['VIZ_CHART_YAXIS_RANGE', 'VIZ_CHART_YAXIS1_RANGE'],
  xAxis2: ['VIZ_CHART_XAXIS1_RANGE', 'VIZ_CHART_XAXIS1_RANGE'],
  yAxis2: ['VIZ_CHART_YAXIS2_RANGE', 'VIZ_CHART_YAXIS2_RANGE'],
};

/** A dialog over the chart, in which the user fixes the ranges of the value axes. */
export class EditAxisView extends UIControl<Event<PropertyTree>> {
  static readonly AxisScaleChanged = 'AxisScaleChanged';

  static {
    className(this, 'kaw.viz.controls.chart.view.EditAxisView');
  }

  private readonly _blockLayer$ = part('block-layer');
  private readonly _dialog$ = part('editaxis');
  private readonly _sections = GROUPS.map(createSection);
  private _properties: PropertyTree = {};
  private _axes: readonly string[] = [];
  /**
   * Closes the open modal; undefined while none is open.
   */
  private _end: (() => void) | undefined;

  constructor(element?: HTMLElement | Wrapped | null, uiConfig?: UIConfig) {
    super(element, uiConfig);
    const button = (key: string, press: () => void) =>
      pressable(part('editaxis-footer-button'))
        .addClass(`${COMMON_PREFIX}button`)
        .text(LangManager.get(key))
        .on('click', press);
    // The check stands before hide, so a wrong entry keeps the dialog open, with its text selected
    // for retyping.
    const confirm = () => {
      const wrongEnd = this._findWrongEnd();
      if (wrongEnd) {
        wrongEnd.focus();
        wrongEnd.select();
        return;
      }
      this.hide();
      this._applyChange();
    };
    this._dialog$.attr('role', 'dialog').append(
      ...this._sections,
      part('editaxis-footer').append(
        part('editaxis-footer-buttons').append(
          button('VIZ_COMMON_OK', confirm),
          button('VIZ_COMMON_CANCEL', () => this.hide()),
        ),
      ),
    );
  }

  /** For all value axes of the type, or for the named one. */
  override show(
    ...given: [] | [chartType: string, properties: PropertyTree, axisName?: string]
  ): this {
    const { x: left, y: top } = PageGeometry.placeOf(this._dom$[0]);
    // it is as wide as what it holds only once it stands apart
    this._dialog$.css('position', 'absolute');
    // Ends a modal that is still open, as its closing function would otherwise be overwritten and
    // lost.
    this.hide();
    this._end = openModal({
      dialog$: this._dialog$,
      blockLayer$: this._blockLayer$,
      close: () => this.hide(),
    });
    if (given.length > 0) {
      this._updateUI(...(given as [string, PropertyTree, string?]));
    }
    // Centred after the filling, since hiding or showing a section changes the size of the dialog.
    // With a chart 600 wide at 100 and a dialog 200 wide, left is 100 + (600 - 200) / 2 = 300.
    this._dialog$.css({
      left: left + ((this._dom$.width() ?? 0) - (this._dialog$.width() ?? 0)) / 2,
      top: top + ((this._dom$.height() ?? 0) - (this._dialog$.height() ?? 0)) / 2,
    });
    return this;
  }

  override hide(): this {
    // A second call does nothing, because the closing function is dropped after its first use.
    this._end?.();
    this._end = undefined;
    return this;
  }

  /** The element that it is centred on belongs to the chart. */
  override destroy(): void {
    this.removeAllEventListeners();
    this.hide();
    this._blockLayer$.remove();
    this._dialog$.remove();
  }

  _updateUI(chartType: string, properties: PropertyTree, axisName?: string): void {
    this._properties = properties;
    // A named axis is shown alone in the first section, whatever its place among the axes of the
    // type. If the type has no value axes the list is empty, and OK then finds nothing to report.
    this._axes = axisName ? [axisName] : (VizUtils.getValueAxis(chartType) ?? []);
    if (this._axes.length === 0) {
      return;
    }
    for (const [index, section$] of this._sections.entries()) {
      const axis = this._axes[index];
      section$.toggle(!!axis);
      if (axis) {
        const { fixedRange = false, minValue, maxValue } = this._scaleOf(axis);
        find(section$, 'axisName').text(this._getAxisName(chartType, axis));
        find(section$, fixedRange ? 'fixedRange' : 'autoRange').prop('checked', true);
        find(section$, 'minValue').val(NumberFormat.getFloatInstance().format(minValue));
        find(section$, 'maxValue').val(NumberFormat.getFloatInstance().format(maxValue));
        // Setting the checked state from code fires no change event, so the fields have to be
        // brought in line here.
        enableFields(section$);
      }
    }
  }

  _getAxisName(chartType: string, axis: string): string {
    const count = VizUtils.getValueAxis(chartType)?.length ?? 1;
    // These two types take the unnumbered titles whatever the count. Any other type with two value
    // axes gives yAxis the title VIZ_CHART_YAXIS1_RANGE, and one with a single axis
    // VIZ_CHART_YAXIS_RANGE. An axis without an entry gets an empty title.
    const isSingle = count === 1 || ['viz/scatter', 'viz/bubble'].includes(chartType);
    const key = TITLES[axis]?.[isSingle ? 0 : 1];
    return key ? LangManager.get(key) : '';
  }

  /** The first field whose text is no number, as "1-2". */
  private _findWrongEnd(): HTMLInputElement | undefined {
    // Sections without an axis and disabled fields are skipped, so text left under an automatic
    // range can't block OK.
    return this._sections
      .slice(0, this._axes.length)
      .flatMap((section$) => section$.find<HTMLInputElement>('input[type=text]:enabled').get())
      .find(({ value }) => Number.isNaN(readNumber(value)));
  }

  /** Tells only of ranges that are new. */
  _applyChange(): void {
    const scales = this._axes.map((axis, index): [string, { scale: Scale }] => [
      axis,
      { scale: readScale(this._sections[index]) },
    ]);
    // One changed range is enough to send the scales of all shown axes, so a listener also gets
    // those that stayed the same.
    if (scales.some(([axis, { scale }]) => this._propertiesChanged(axis, scale))) {
      const update = Object.fromEntries(scales);
      this._dispatchEvent(new Event(EditAxisView.AxisScaleChanged, this, update));
    }
  }

  /**
   * The ends count only while the new range is fixed. An axis without a scale that stays automatic
   * is unchanged; making it fixed is a change whatever its ends are.
   */
  _propertiesChanged(axis: string, { fixedRange, minValue, maxValue }: Scale): boolean {
    const present = this._scaleOf(axis);
    return (
      fixedRange !== (present.fixedRange ?? false) ||
      (fixedRange && (minValue !== present.minValue || maxValue !== present.maxValue))
    );
  }

  /** Without a scale of its own the range of an axis is automatic. */
  private _scaleOf(axis: string): Partial<Scale> {
    return this._properties?.[axis]?.scale ?? {};
  }
}
export default EditAxisView;

/**
 * A constant below the class works because the instance fields that call it run at construction,
 * after the module has been evaluated. A static field could not use it yet.
 */
const part = (name: string) => createPart(CHART_PREFIX + name);

/**
 * The same ids occur in both sections, so a search has to start from a section and not from the
 * document.
 */
function find(section$: Wrapped, id: string): Wrapped {
  return section$.find(`#${id}`);
}

function createSection(group: string): Wrapped {
  const section$ = part('editaxis-axiscontainer');
  const choice = (id: string, key: string) =>
    jQuery<HTMLElement>('<div></div>').append(
      jQuery<HTMLElement>('<label></label>').append(
        jQuery<HTMLElement>('<input type="radio">')
          .attr({ id, name: group, value: String(id === 'fixedRange') })
          .on('change', () => enableFields(section$)),
        document.createTextNode(LangManager.get(key)),
      ),
    );
  const field = (id: string) =>
    jQuery<HTMLElement>('<input type="text">')
      .attr('id', id)
      .addClass(`${CHART_PREFIX}editaxis-inputvalue`)
      .on('keypress', (event) => {
        const { key = '' } = event.originalEvent as KeyboardEvent;
        // Stops single characters other than digits, spaces and the listed marks, and lets named
        // keys such as Enter through. Text like "1-2" gets past it, and pasted text causes no
        // keypress, so OK still has to check the result.
        if (key.length === 1 && !/[\d\s.,'’-]/.test(key)) {
          event.preventDefault();
        }
      });

  return section$.append(
    part('editaxis-axisname').append(
      jQuery<HTMLElement>('<span></span>').attr('id', 'axisName').text('Axis'),
    ),
    part('editaxis-separator'),
    choice('autoRange', 'VIZ_CHART_AUTO_RANGE'),
    choice('fixedRange', 'VIZ_CHART_FIXED_RANGE'),
    part('editaxis-inputs').append(field('minValue'), ' - ', field('maxValue')),
  );
}

/**
 * Takes its answer from the radio button, so it must run after the choice has been set.
 */
function enableFields(section$: Wrapped): void {
  const isFixed = !!find(section$, 'fixedRange').prop('checked');
  section$.find('input[type=text]').prop('disabled', !isFixed);
}

function readScale(section$: Wrapped | undefined): Scale {
  // A missing section counts as automatic. Text in the fields of an automatic range is not read.
  if (!section$ || !find(section$, 'fixedRange').prop('checked')) {
    return { fixedRange: false };
  }
  const [minValue, maxValue] = ['minValue', 'maxValue'].map((id) =>
    readNumber(String(find(section$, id).val())),
  );
  return { fixedRange: true, minValue, maxValue };
}

/** In German, 100.000 are a hundred thousand. What is no number there, as 12.5, is read as a plain one. */
function readNumber(text: string): number {
  // A falsy result falls through to Number, which gives NaN for text such as "1-2"; _findWrongEnd
  // knows a wrong entry by that NaN.
  return NumberFormat.getFloatInstance().parse(text) || Number(text);
}
