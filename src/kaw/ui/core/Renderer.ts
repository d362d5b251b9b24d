/**
 * The root of all renderers. A renderer is a plain object; one that is made from another falls back
 * to it, so it can replace single steps and still call those of its base.
 */
import assert from '../../base/assert.ts';
import Localization from '../../base/i18n/Localization.ts';
import Log from '../../base/Log.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import type library from './library.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

export interface RendererObject {
  /** 2 or 4: writes with the semantic calls only; 4: its output depends on its control alone. */
  apiVersion?: number;
  // biome-ignore lint/suspicious/noExplicitAny: a renderer says itself what it writes
  render?(rm: RendererInterface, control: any, ...further: any[]): void;
  // biome-ignore lint/suspicious/noExplicitAny: made at run time, so its members have no types
  extend?(name: string, info?: object): any;
  _super?: object | null;
  // biome-ignore lint/suspicious/noExplicitAny: a renderer has functions of its own
  [member: string]: any;
}

type TextSide = 'left' | 'right';

/** Makes a renderer that falls back to the receiver, and publishes it under its name. */
function extend<Base extends object, Info extends object = object>(
  this: Base,
  name: string,
  info?: Info & ThisType<Base & Info>,
): Base & Info & Required<Pick<RendererObject, 'extend'>> {
  assert(this && typeof this === 'object', 'BaseRenderer must be a non-null object');
  assert(
    typeof name === 'string' && name,
    'Renderer.extend must be called with a non-empty name for the new renderer',
  );
  assert(
    info === undefined ||
      (isPlainObject(info) && Object.values(info).every((value) => value !== undefined)),
    'oRendererInfo can be omitted or must be a plain object without any undefined property values',
  );

  const renderer = Object.assign(Object.create(this), { extend }, info);
  if (name) {
    ObjectPath.set(name, renderer);
  }
  return renderer;
}

const Renderer = {
  /**
   * With a name: a renderer with that name and the members of the info. With a base renderer and no
   * name: one that falls back to the base and keeps it as `_super`.
   */
  // biome-ignore lint/suspicious/noExplicitAny: made at run time, so its members have no types
  extend(this: object, nameOrBase?: string | object | null, info?: object): any {
    if (typeof nameOrBase === 'string') {
      return extend.call(this, nameOrBase, info);
    }
    if (this !== Renderer) {
      throw new TypeError(
        'The signature extend(BaseRenderer) without a name can only be called on kaw.ui.core.Renderer',
      );
    }
    const base = nameOrBase ?? null;
    return Object.assign(Object.create(base), { _super: base, extend });
  },

  /** The value for "text-align", or the empty text where the side is the natural one. */
  getTextAlign(textAlign: string, textDirection?: string): string {
    const { TextAlign, TextDirection } = getLibrary();
    if (textAlign === TextAlign.Initial) {
      return '';
    }
    const isPageRTL = Localization.getRTL();
    const isTextRTL =
      textDirection === TextDirection.RTL || (textDirection !== TextDirection.LTR && isPageRTL);
    const [begin, end]: TextSide[] = isTextRTL ? ['right', 'left'] : ['left', 'right'];

    switch (textAlign) {
      case TextAlign.End:
        return end;
      case TextAlign.Begin:
        return begin;
      case TextAlign.Right:
        return !isPageRTL || textDirection === TextDirection.LTR ? 'right' : '';
      case TextAlign.Left:
        return isPageRTL || textDirection === TextDirection.RTL ? 'left' : '';
      case TextAlign.Center:
        return 'center';
      default:
        return '';
    }
  },
};

function getLibrary(): typeof library {
  const name = 'kaw/ui/core/library';
  const loaded = kaw.ui.require<typeof library>(name);
  if (loaded) {
    return loaded;
  }
  Log.warning(
    'Synchronous loading of a library: kaw.ui.core.Renderer.getTextAlign needs kaw/ui/core/library',
    'SyncXHR',
    null,
    () => ({ type: 'SyncXHR', name: 'renderer-getTextAlign' }),
  );
  return kaw.ui.requireSync<typeof library>(name);
}

export default Renderer;
