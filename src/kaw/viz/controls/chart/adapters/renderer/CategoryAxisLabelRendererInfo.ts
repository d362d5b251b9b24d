/*
 * Decides which label settings call for a renderer, leaving the font checks to fontFields.
 */
import fontFields from './fontFields.ts';
import RendererInfoBase, { type Parameters } from './RendererInfoBase.ts';

/** Texts and icons of the labels of a category axis. */
export class CategoryAxisLabelRendererInfo extends RendererInfoBase {
  override readonly implClassPath =
    'kaw/viz/controls/chart/adapters/renderer/CategoryAxisLabelRendererInfo';
  override readonly generator = 'categoryAxisLabelRenderer';

  override _renderSpecified(paras: Parameters): boolean {
    // The comparisons are strict because an unset switch must not count. A hidden icon or a
    // visible text alone needs no renderer, as plain labels look like that.
    return paras.iconVisible === true || paras.textVisible === false || fontFields.isSet(paras);
  }

  override _ignoreKey(key: string, paras: Parameters): boolean {
    return fontFields.isLeftOut(key, paras);
  }
}
export default CategoryAxisLabelRendererInfo;
