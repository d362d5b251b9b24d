/** Describes a class of elements: beside its settings, who renders it. */
import type { ClassInfo } from '../base/classInfo.ts';
import { ManagedMetadata } from '../base/ManagedMetadata.ts';
import type { RendererObject } from './Renderer.ts';

type RegisterClass = (metadata: ElementMetadata) => void;

const declared: ElementMetadata[] = [];
let registerClass: RegisterClass | undefined;

export class ElementMetadata extends ManagedMetadata {
  /** As declared; undefined where that of the base class holds, null where there is none. */
  declare _renderer: string | RendererObject | null | undefined;

  /** The function gets every class of elements, those declared earlier and those still to come. */
  static forwardTo(register: RegisterClass): void {
    registerClass = register;
    declared.forEach(register);
  }

  override applySettings(classInfo: ClassInfo): void {
    const { renderer, ...info } = classInfo;
    super.applySettings(info as ClassInfo);
    this._renderer = (
      typeof renderer === 'function' ? { render: renderer } : renderer
    ) as ElementMetadata['_renderer'];
  }

  override afterApplySettings(): void {
    super.afterApplySettings();
    declared.push(this);
    registerClass?.(this);
  }

  /** The renderer of the class. One that is given by name is loaded when it is first needed. */
  getRenderer(): RendererObject | null | undefined {
    if (typeof this._renderer === 'string') {
      this._renderer = kaw.ui.requireSync<RendererObject>(this._renderer.replaceAll('.', '/'));
    }
    return this._renderer === undefined
      ? (this._oParent as ElementMetadata | undefined)?.getRenderer?.()
      : this._renderer;
  }
}
export default ElementMetadata;
