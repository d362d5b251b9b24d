/** Describes a class of elements: beside its settings, who renders it. */
import type { ClassInfo } from '../base/classInfo.ts';
import { ManagedMetadata } from '../base/ManagedMetadata.ts';
import type { RendererObject } from './Renderer.ts';

type RegisterClass = (metadata: ElementMetadata) => void;

const declared: ElementMetadata[] = [];
let registerClass: RegisterClass | undefined;

export class ElementMetadata extends ManagedMetadata {
  declare _declaredRenderer: ClassInfo['renderer'];
  /** Made when it is first asked for. */
  declare _renderer: RendererObject | null | undefined;

  /** The function gets every class of elements, those declared earlier and those still to come. */
  static forwardTo(register: RegisterClass): void {
    registerClass = register;
    declared.forEach(register);
  }

  override applySettings(classInfo: ClassInfo): void {
    const { renderer, ...info } = classInfo;
    super.applySettings(info as ClassInfo);
    this._declaredRenderer = renderer;
    this._renderer = undefined;
  }

  override afterApplySettings(): void {
    super.afterApplySettings();
    declared.push(this);
    registerClass?.(this);
  }

  /**
   * The renderer of the class: declared as an object, a render function or the name of a module, else
   * that of the base class. An object without a render function adds to that. Null: there is none.
   */
  getRenderer(): RendererObject | null {
    if (this._renderer === undefined) {
      this._renderer = this.resolveRenderer(this._declaredRenderer);
    }
    return this._renderer;
  }

  // biome-ignore lint/suspicious/noExplicitAny: authors write renderers without types
  resolveRenderer(declaration: any): RendererObject | null {
    if (typeof declaration === 'string') {
      return kaw.ui.requireSync<RendererObject>(declaration.replaceAll('.', '/'));
    }
    if (typeof declaration === 'function') {
      return { render: declaration };
    }
    if (declaration === null || declaration?.render) {
      return declaration;
    }
    const base = (this._oParent as ElementMetadata | undefined)?.getRenderer?.() ?? null;
    return declaration ? Object.assign(Object.create(base), declaration) : base;
  }
}
export default ElementMetadata;
