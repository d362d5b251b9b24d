/*
 * Decides which data label settings call for a renderer and which keys can be ignored, comparing
 * them with the given properties where visibility is concerned.
 */
import fontFields from './fontFields.ts';
import RendererInfoBase, { type Parameters } from './RendererInfoBase.ts';

/** Texts and icons of data labels. */
export class DataLabelRendererInfo extends RendererInfoBase {
  override readonly implClassPath =
    'kaw/viz/controls/chart/adapters/renderer/DataLabelRendererInfo';
  override readonly generator = 'dataLabelRenderer';

  override _renderSpecified(paras: Parameters): boolean {
    return paras.iconVisible === true || paras.textVisible === false || fontFields.isSet(paras);
  }

  override _ignoreKey(key: string, paras: Parameters, properties: Parameters): boolean {
    switch (key) {
      case 'textVisible':
        // Ignored only if the properties leave textVisible unset and it equals dataLabelVisible:
        // true with true is ignored, false with true is kept.
        return (
          properties.textVisible === undefined && paras.textVisible === properties.dataLabelVisible
        );
      case 'iconVisible':
        return properties.iconVisible === undefined;
      default:
        return fontFields.isLeftOut(key, paras);
    }
  }
}
export default DataLabelRendererInfo;
