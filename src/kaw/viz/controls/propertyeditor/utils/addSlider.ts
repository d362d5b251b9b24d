import { Label } from '../../../../m/Label.ts';
import { Slider } from '../../../../ui/commons/Slider.ts';
import LangManager from '../../common/managers/LangManager.ts';
import createItemRow from './createItemRow.ts';
import type OwnedParts from './OwnedParts.ts';

interface Settings {
  /** The key of what stands above it. */
  text: string;
  min?: number;
  max: number;
  step: number;
  value: number;
  /** Whether changes are told while the user moves the grip, and not only at the end. */
  isLive?: boolean;
  change(value: number): void;
}

/** Two rows: a caption, and a slider. */
function addSlider(
  parent$: JQuery<HTMLElement>,
  parts: OwnedParts,
  { text, min = 0, max, step: smallStepWidth, value, isLive, change }: Settings,
): Slider {
  const slider = new Slider({ min, max, smallStepWidth, value, width: '154px' });
  const label = new Label({ text: LangManager.get(text), labelFor: slider });
  parts.place(label, createItemRow(parent$, 1, 'view-item').children());
  slider.attachEvent(isLive ? 'liveChange' : 'change', () => change(slider.getValue()));
  const cell$ = createItemRow(parent$, 1, 'view-item-row').children();
  return parts.place(slider, cell$.addClass('views-slider-container'));
}

export default addSlider;
