/*
 * Builds the strip at the top of a frame, with a filter bar, a full screen button and a settings
 * button, each left out only when its switch is exactly `false`. Clicks go to the `Actions` that
 * the owner passes in, so the header needs no knowledge of the frame. The filter bar is public for
 * the owner to wire up, while the buttons stay private and are ended by `destroy`.
 */
import CSSConst from '../common/constants/CSSConst.ts';
import LangManager from '../common/managers/LangManager.ts';
import type { UIConfig } from '../common/records.ts';
import createPart from '../common/utils/createPart.ts';
import CustomButton from '../custombutton/CustomButton.ts';
import CustomButtonEvent from '../custombutton/CustomButtonEvent.ts';
import FilterBar from '../filterbar0/FilterBar.ts';

const { FRAME_PREFIX, COMMON_PREFIX } = CSSConst;
const HEADER = `${FRAME_PREFIX}header`;

/**
 * What the header leaves to its owner. `isFull` is the state after the click, so `true` asks for
 * the full screen.
 */
interface Actions {
  toggleFullScreen(isFull: boolean): void;
  showSettings(): void;
}

/** Above the chart: its filters, and buttons for the full screen and for the settings. */
export class FrameHeader {
  readonly root$ = createPart(HEADER);
  readonly filterBar: FilterBar | undefined;
  private readonly _buttons: CustomButton[] = [];

  constructor(frame$: JQuery<HTMLElement>, config: UIConfig, actions: Actions) {
    const { controls = {} } = config;
    const add = (name: string) => createPart(`${HEADER}-${name}`).appendTo(this.root$);
    this.root$.appendTo(frame$);

    if (config.enableFilterBar !== false) {
      this.filterBar = new FilterBar(add('filterbar-container'), controls.filterBar);
    }
    if (config.enableFullScreenButton !== false) {
      const button = this._addButton(add('button'), controls.fullScreenButton);
      // Lives in this closure and changes with each click. The label names what the next click
      // does: while `isFull` is false it offers to maximize.
      let isFull = false;
      const show = () =>
        label(
          button,
          isFull ? 'fullscreen-exit' : 'fullscreen-enter',
          isFull ? 'RESTORE_DOWN' : 'MAXIMIZE',
        );
      show();
      button.addEventListener(CustomButtonEvent.CLICK_CUSTOM_BUTTON, () => {
        // Flipped before the label and the action, as both use the new state.
        isFull = !isFull;
        show();
        actions.toggleFullScreen(isFull);
      });
    }
    if (config.enableSettingButton !== false) {
      const button = this._addButton(add('button'), controls.settingButton);
      label(button, 'setting', 'SETTINGS');
      button.addEventListener(CustomButtonEvent.CLICK_CUSTOM_BUTTON, () => actions.showSettings());
    }
  }

  destroy(): void {
    for (const button of this._buttons) {
      button.destroy();
    }
  }

  /**
   * Goes through here for every button, so that `destroy` finds it in the list.
   */
  private _addButton(element$: JQuery<HTMLElement>, config?: UIConfig): CustomButton {
    const button = new CustomButton(element$, config);
    this._buttons.push(button);
    return button;
  }
}
export default FrameHeader;

/**
 * Uses the same look-up for each button: `SETTINGS` becomes the text key
 * `VIZ_CUSTOMBUTTON_SETTINGS`.
 */
function label(button: CustomButton, icon: string, key: string): void {
  button
    .setIcon(`${COMMON_PREFIX}icon ${HEADER}-${icon}-icon`)
    .setTitle(LangManager.get(`VIZ_CUSTOMBUTTON_${key}`));
}
