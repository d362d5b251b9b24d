/*
 * Writes opening and closing tags as text to the render manager taken by the constructor. Both
 * writers fetch it through one check, so an instance made without a manager fails only at its
 * first write. Pairing the tags is up to the caller.
 */
import type { LegacyRendererInterface } from '../../../../ui/core/rendering/LegacyRendererInterface.ts';

interface TagSettings {
  classes?: string[];
  /** Their values are written as they are, so they must be safe markup. */
  attributes?: Record<string, unknown>;
  /**
   * The place for values that come from data, since these are escaped on writing.
   */
  escapedAttributes?: Record<string, unknown>;
}

/** Writes whole tags, for renderers that write markup. */
export class RenderUtils {
  readonly _renderManager: LegacyRendererInterface | undefined;

  constructor(renderManager?: LegacyRendererInterface) {
    this._renderManager = renderManager;
  }

  writeOpeningTag(tagName: string, settings: TagSettings = {}): void {
    const rm = this._getRenderManager();
    rm.write('<').writeEscaped(tagName);
    if (settings.classes) {
      for (const name of settings.classes) {
        rm.addClass(name);
      }
      // The names are only collected before this call, which has to come before the closing '>'.
      rm.writeClasses();
    }
    for (const [name, value] of Object.entries(settings.attributes ?? {})) {
      rm.writeAttribute(name, value);
    }
    for (const [name, value] of Object.entries(settings.escapedAttributes ?? {})) {
      rm.writeAttributeEscaped(name, value);
    }
    rm.write('>');
  }

  writeClosingTag(tagName: string): void {
    this._getRenderManager().write('</').writeEscaped(tagName).write('>');
  }

  _getRenderManager(): LegacyRendererInterface {
    if (!this._renderManager) {
      throw new Error('Render manager not defined');
    }
    return this._renderManager;
  }
}
export default RenderUtils;
