/*
 * Declares which input events a chart's interaction listens to, and under which key each is
 * handled. Most entries pair an event with a pattern of CSS classes: `on` fires where the pattern
 * matches, and `off` reuses the same entry with the negative match mode. The last two stand for
 * calls of the API and have no target.
 */
import BehaviorManager from '../../../behaviors/BehaviorManager.ts';
import type { InputName, Trigger } from '../../../behaviors/contract.ts';
import GlobalConstants from '../../../modules/GlobalConstants.ts';

const { KEY, CSS } = GlobalConstants.TRIGGER;
const { NEGATIVE } = CSS.MATCHMODE;

const POINT = 'v-datapoint';
const LEGEND_ITEM = 'v-legend-item';
/** The labels of axes that stand for data points. */
const AXIS_ITEM = 'v-axis-item';
/**
 * Covers axes with and without the suffix 2, such as "v-m-xAxis" and "v-m-yAxis2", as well as
 * "v-valueaxis". It is a piece of a regular expression, so it has to go through `wholeWords`.
 */
const AXIS = 'v-m-[xyz]Axis2?|v-valueaxis';
const CHART = 'v-m-root';
const SCROLL_BAR = 'v-scrollbarThumb|v-scrollbarSlot';

const on = (event: InputName, classes: string, key: string): Trigger => ({
  ...{ event, key },
  target: wholeWords(classes),
});

/**
 * The target stays the pattern of what is excluded; the match mode alone turns its meaning round.
 */
const off = (event: InputName, classes: string, key: string): Trigger => ({
  ...on(event, classes, key),
  matchMode: NEGATIVE,
});

/** What the interaction of a chart hears of. Drags can begin anywhere on the chart. */
const triggers: Readonly<Record<string, Trigger>> = {
  clickPoint: on('click', POINT, KEY.CLICK_ON_DATAPOINT),
  clickElsewhere: off(
    'click',
    [POINT, LEGEND_ITEM, AXIS_ITEM, SCROLL_BAR].join('|'),
    KEY.CLICK_ON_NON_DATAPOINT,
  ),
  hoverPoint: on('hover', POINT, KEY.HOVER_ON_DATAPOINT),
  hoverElsewhere: off('hover', POINT, KEY.HOVER_ON_NON_DATAPOINT),
  leave: off('mouseleave', POINT, KEY.HOVER_ON_NON_DATAPOINT),
  legendItem: on('mouseup', LEGEND_ITEM, KEY.MOUSEUP_ON_LEGEND),
  axisLabel: on('mouseup', AXIS_ITEM, KEY.MOUSEUP_ON_AXIS_LABEL),

  lassoStart: on('lassostart', CHART, KEY.LASSO_START_ON_EVENTLAYER),
  lassoMove: on('lassomove', CHART, KEY.LASSO_MOVE_ON_EVENTLAYER),
  lassoEnd: on('lassoend', CHART, KEY.LASSO_END_ON_EVENTLAYER),
  panStart: on('panstart', CHART, KEY.PAN_START_ON_EVENTLAYER),
  panMove: on('panmove', CHART, KEY.PAN_MOVE_ON_EVENTLAYER),
  panEnd: on('panend', CHART, KEY.PAN_END_ON_EVENTLAYER),
  pinchStart: on('pinchstart', CHART, KEY.PINCH_START_ON_EVENTLAYER),
  pinchEnd: on('pinchend', CHART, KEY.PINCH_END_ON_EVENTLAYER),

  plotMenu: on('mouseup', CHART, KEY.MOUSEUP_ON_PLOT),
  axisMenu: on('mouseup', AXIS, KEY.MOUSEUP_ON_AXIS),
  axisLabelMenu: on('contextmenu', AXIS_ITEM, KEY.CONTEXTMENU_ON_AXIS_LABEL),

  getSelection: {
    type: BehaviorManager.API_TRIGGER,
    api: 'getSelection',
    key: KEY.API.GET_SELECTION,
  },
  setSelection: {
    type: BehaviorManager.API_TRIGGER,
    api: 'setSelection',
    key: KEY.API.SET_SELECTION,
  },
};

function wholeWords(classes: string): string {
  // The class has to stand between spaces or the ends of the attribute: "v-datapoint" is found in
  // "v-datapoint selected" but not in "v-datapoint-label". The inner parentheses keep the bounds
  // around every alternative of a list joined with "|".
  return `(^|\\s)(${classes})(\\s|$)`;
}

export default triggers;
