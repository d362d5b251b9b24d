/*
 * Tells the base class that an entry needs this renderer by its own settings only when stackShape
 * is truthy; fonts do not count.
 */
import RendererInfoBase, { type Parameters } from './RendererInfoBase.ts';

/** The shapes of whole stacks. */
export class StackDecoratorInfo extends RendererInfoBase {
  override readonly implClassPath = 'kaw/viz/controls/chart/adapters/renderer/StackDecoratorInfo';
  override readonly generator = 'stackDecorator';

  override _renderSpecified({ stackShape }: Parameters): boolean {
    return !!stackShape;
  }
}
export default StackDecoratorInfo;
