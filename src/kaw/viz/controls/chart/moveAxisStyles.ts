import VizUtils from '../common/utils/VizUtils.ts';

type Type = string | null | undefined;

/** An axis by its class. That of rows or columns around the charts, which is a child, is none of a chart. */
const AXIS = /(^|[^>])\.v-m-([a-z]+Axis2?)(?![\w-])/g;
const KINDS = [
  { axesOf: VizUtils.getValueAxis, names: ['valueAxis', 'valueAxis2'] },
  { axesOf: VizUtils.getCategoryAxis, names: ['categoryAxis', 'categoryAxis2'] },
];

/**
 * Has style rules for the axes of one type hold for the same axes of another: the labels of the values stay
 * red where the values run along the other side. Rules for an axis that the type lacks wait under a general
 * name, which no chart uses.
 */
function moveAxisStyles(css: string, from: Type, to: Type): string {
  const moved = new Map<string, string>();

  for (const { axesOf, names } of KINDS) {
    const [old, present] = [axesOf(from) ?? [], axesOf(to) ?? []];
    for (const [position, name] of names.entries()) {
      const place = present[position] ?? name;
      moved.set(name, place).set(old[position] ?? name, place);
    }
  }
  return css.replace(
    AXIS,
    (_, before: string, axis: string) => `${before}.v-m-${moved.get(axis) ?? axis}`,
  );
}

export default moveAxisStyles;
