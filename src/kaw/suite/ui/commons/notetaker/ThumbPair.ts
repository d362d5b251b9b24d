/*
 * Keeps two toggle buttons in step as one rating of up, down or neither. A press updates both
 * buttons and then reports the rating, while show only displays one and reports nothing.
 */
import { ToggleButton } from '../../../../m/ToggleButton.ts';
import withTexts from '../util/withTexts.ts';

export interface Rating {
  thumbUp: boolean;
  thumbDown: boolean;
}

type Direction = 'up' | 'down';

export interface ThumbSettings {
  getId(direction: Direction): string;
  /** The keys of the tooltips begin with it. */
  textKey: string;
  selectedClass: string;
  /** The user has pressed one of them. */
  onRate(rating: Rating): void;
}

/** Two buttons for a rating. A press on one releases the other. */
export class ThumbPair {
  readonly up: ToggleButton;
  readonly down: ToggleButton;
  private readonly settings: ThumbSettings;

  constructor(settings: ThumbSettings) {
    // Must be set before the buttons are made, as createButton reads it.
    this.settings = settings;
    this.up = this.createButton('up');
    this.down = this.createButton('down');
  }

  show({ thumbUp, thumbDown }: Rating): void {
    const { selectedClass } = this.settings;
    this.up.setPressed(thumbUp).toggleStyleClass(selectedClass, thumbUp);
    this.down.setPressed(thumbDown).toggleStyleClass(selectedClass, thumbDown);
  }

  private createButton(direction: Direction): ToggleButton {
    // Taken out of the settings and called on their own, so these functions must not rely on this.
    const { getId, textKey, onRate } = this.settings;
    return withTexts(
      new ToggleButton(getId(direction), {
        icon: `kaw-icon://thumb-${direction}`,
        type: 'Transparent',
        press: (event) => {
          const isPressed = event.getParameter('pressed');
          // Pressing up while down is pressed gives thumbUp true and thumbDown false, so show
          // releases down. Pressing up again gives false twice.
          const rating = {
            thumbUp: isPressed && direction === 'up',
            thumbDown: isPressed && direction === 'down',
          };
          this.show(rating);
          onRate(rating);
        },
      }),
      { tooltip: `${textKey}_THUMB_${direction.toUpperCase()}_TOOLTIP` },
    );
  }
}

export default ThumbPair;
