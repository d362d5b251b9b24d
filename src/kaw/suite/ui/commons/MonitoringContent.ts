/*
 * Shows a value with its scale and an icon, and fades the whole in after it is drawn. The renderer
 * sets the starting opacity, onAfterRendering raises it to 1, and a fade still under way is
 * stopped before the next rendering and on exit. The icon source lives in the child icon, which
 * init creates.
 */
import animation from '../../../m/shared/animation.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { Icon } from '../../../ui/core/Icon.ts';
import jQuery from '../../../ui/dom/jQuery.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import './library.ts';
import MonitoringContentRenderer from './MonitoringContentRenderer.ts';

/**
 * In milliseconds.
 */
const FADE_TIME = 1000;

/** A short value with an icon. It fades in with each rendering. */
export class MonitoringContent extends Control {
  static {
    const text = { type: 'string', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.MonitoringContent', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          value: text,
          /** What the value is counted in, such as thousands. */
          scale: text,
          iconSrc: text,
          size: { type: 'kaw.suite.ui.commons.InfoTileSize', defaultValue: 'Auto' },
          state: { type: 'kaw.suite.ui.commons.LoadState', defaultValue: 'Loaded' },
          animateTextChange: { type: 'boolean', defaultValue: true },
        },
        aggregations: { icon: { type: 'kaw.ui.core.Icon', multiple: false } },
        events: { press: {} },
      },
      renderer: MonitoringContentRenderer,
    });
  }

  constructor(...args: Arguments<MonitoringContent>) {
    super(...args);
  }

  override init(): void {
    this.setAggregation('icon', new Icon(this.getId('icon')), true);
  }

  override exit(): void {
    this._stopFading();
  }

  /** A copy of the control gets a copy of the icon, which takes the place of its own. */
  setIcon(icon: Icon | null | undefined): this {
    // Setting the present icon again must not destroy it, so only a different one makes the former
    // go.
    if (icon !== this.getIcon()) {
      this.destroyIcon();
    }
    return this.setAggregation('icon', icon);
  }

  getIconSrc(): string | null {
    return this.getIcon()?.getSrc() ?? null;
  }

  setIconSrc(src: string | null | undefined): this {
    // Without an icon the source is lost, since it is kept nowhere else.
    this.getIcon()?.setSrc(src);
    return this;
  }

  override onBeforeRendering(): void {
    // A fade still running would go on changing the opacity of the root while it is drawn anew.
    this._stopFading();
  }

  override onAfterRendering(): void {
    const root = this.getDomRef();
    // With animateTextChange on, the opacity goes from 0.25 to 1 in any state; otherwise the
    // content would stay pale. With animations turned off the duration is 0, so it gets there at
    // once.
    if (root && (this.getState() === 'Loaded' || this.getAnimateTextChange())) {
      jQuery(root).animate({ opacity: 1 }, animation.isOn() ? FADE_TIME : 0);
    }
  }

  override ontap(): void {
    this.firePress();
  }

  override onkawselect(event: ControlEvent): void {
    event.preventDefault();
    this.firePress();
  }

  private _stopFading(): void {
    // Before the first rendering there is no root and so nothing to stop.
    const root = this.getDomRef();
    if (root) {
      jQuery(root).stop();
    }
  }
}
export default MonitoringContent;
