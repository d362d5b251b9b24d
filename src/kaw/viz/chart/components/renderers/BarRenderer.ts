import createBarRenderer from './createBarRenderer.ts';

/** Draws one column, bar or cell. */
const BarRenderer = createBarRenderer({});

export default BarRenderer;
