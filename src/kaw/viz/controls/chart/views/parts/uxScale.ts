/*
 * Turns the size of a view into a step, and the step into a padding and a string of font rules.
 * The step is the index into each list of sizes, so those need an entry for each step from 0 to 3.
 */
import type { ViewSize } from './ViewLayers.ts';

/** From the largest charts to the smallest. */
const PADDING = [20, 16, 10, 6];
const TITLE = ['16px', '14px', '12px', '10px'];
const AXIS_TITLE = ['13px', '12px', '11px', '9px'];
const TOOLTIP_VALUE = ['14px', '13px', '12px', '11px'];
const LABEL = ['12px', '11px', '10px', '9px'];

/**
 * The tooltip rules carry the flag that adds !important to their font size.
 */
const RULES: readonly (readonly [
  selector: string,
  sizes: readonly string[],
  isImportant?: boolean,
])[] = [
  ['.v-m-root .v-m-title .v-title', TITLE],
  ['.v-m-root .v-m-main .v-m-yAxis .v-title', AXIS_TITLE],
  ['.v-m-root .v-m-main .v-m-xAxis .v-title', AXIS_TITLE],
  ['.v-m-tooltip .v-body-dimension-value', TOOLTIP_VALUE, true],
  ['.v-m-tooltip .v-body-measure-value', TOOLTIP_VALUE, true],
  ['.v-m-tooltip .v-body-dimension-label', LABEL, true],
  ['.v-m-tooltip .v-body-measure-label', LABEL, true],
  ['.v-m-tooltip .v-footer-label', LABEL, true],
  ['.v-m-root .v-m-main .v-m-yAxis .v-label', LABEL],
  ['.v-m-root .v-m-main .v-m-xAxis .v-label', LABEL],
  ['.v-m-root .v-m-main .v-m-datalabel .v-datalabel', LABEL],
  ['.v-m-root .v-m-legends .v-m-legend .v-label', LABEL],
];

/** Paddings and fonts that go by the size of the view. */
const uxScale = {
  /** From 0 for large charts to 3. */
  stepOf: ({ width, height }: ViewSize): number =>
    [360, 260, 160].filter((limit) => Math.min(width, height) < limit).length,

  // A view of 500 by 300 goes by its shorter side: 300 is below 360 but not below 260, so the step
  // is 1, with padding 16 and titles at 14px. A side of exactly 360 still gives step 0.
  changesOf: (step: number) => ({
    properties: { general: { layout: { padding: PADDING[step] } } },
    css: RULES.map(
      ([selector, sizes, isImportant]) =>
        `${selector} {font-size:${sizes[step]}${isImportant ? '!important' : ''};}`,
    ).join(''),
  }),
};

export default uxScale;
