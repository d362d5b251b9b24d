/*
 * Builds a hidden root component as large as the application's frame and routes its four show and
 * hide listeners to methods that subclasses override. Events travel the other way, through
 * fireAppEvent to the application. The application's vizFrame must exist before a controller is
 * constructed, because its size is read there.
 */
import type { ChartApplicationBase } from './ChartApplicationBase.ts';
import UIComponent from './UIComponent.ts';

const { FlexibleWidth, FlexibleHeight } = UIComponent.Autosizing;

/** Stands between an application and the components that the user sees. */
export class UIController {
  static readonly RootComponentClass: typeof UIComponent = UIComponent;

  declare readonly application: ChartApplicationBase;
  rootUIComponent: UIComponent | null;

  constructor(application: ChartApplicationBase) {
    // Not writable, so a controller stays with its application for life.
    Object.defineProperty(this, 'application', { value: application, enumerable: true });

    // Read from the instance's own constructor, so a subclass can redeclare the static to get
    // another root class.
    const { RootComponentClass } = this.constructor as typeof UIController;
    const { vizFrame } = application;
    this.rootUIComponent = new RootComponentClass({
      size: { width: vizFrame.width(), height: vizFrame.height() },
      autoResizingMask: FlexibleWidth | FlexibleHeight,
      hidden: true,
      listeners: {
        beforeShow: () => this.beforeUIComponentAppear(),
        beforeHide: () => this.beforeUIComponentDisappear(),
        afterShow: () => this.afterUIComponentAppear(),
        afterHide: () => this.afterUIComponentDisappear(),
      },
    });
  }

  fireAppEvent(type: string, payload?: unknown): void {
    this.application.fireEvent(type, payload);
  }

  // What subclasses do at these moments

  initialize(): void {}

  beforeUIComponentAppear(): void {}

  afterUIComponentAppear(): void {}

  beforeUIComponentDisappear(): void {}

  afterUIComponentDisappear(): void {}

  doThemeApplied(): void {}

  doThemeUpdated(): void {}

  /**
   * After the first call the root is null, and a second one does nothing here.
   */
  destroy(): void {
    this.rootUIComponent?.destroy();
    this.rootUIComponent = null;
  }
}

export default UIController;
