import type { Parameters } from '../../chart/adapters/renderer/RendererInfoBase.ts';

const FIELDS = [
  ['fill', 'fontColor'],
  ['font-family', 'fontFamily'],
  ['font-size', 'fontSize'],
  ['font-weight', 'fontWeight'],
  ['font-style', 'fontStyle'],
] as const;

/** The style of a text, as it is set for it, or else as the engine would draw it. */
function fontOf(paras: Parameters, styles: Record<string, unknown> = {}): Record<string, unknown> {
  return Object.fromEntries(FIELDS.map(([name, field]) => [name, paras[field] || styles[name]]));
}

export default fontOf;
