/** What screen readers say about a slide tile and its arrows. */
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import type { SlideTile } from '../SlideTile.ts';
import getText from '../shared/getText.ts';

/**
 * One invisible text serves the tile and both arrows, so the last call among `update`,
 * `tellPosition` and `clear` decides what is read.
 */
export class SlideDescription {
  readonly text: InvisibleText;
  private readonly slides: SlideTile;

  constructor(slides: SlideTile) {
    this.slides = slides;
    this.text = new InvisibleText(slides.getId('ariaText'));
    slides.addAggregation('_parts', this.text, true);
  }

  /** The shown tile, and what the user can do. */
  update(): void {
    const { slides } = this;
    const { isPaused } = slides._show;
    const before = slides._isInActionScope() ? ['GENERICTILE_ACTIONS_ARIA_TEXT'] : [];
    const after = slides._canSlide()
      ? ['SLIDETILE_MULTIPLE_CONTENT', 'SLIDETILE_TOGGLE_SLIDING']
      : [];
    // The hints about scrolling come with a pause because `SlideInput.keyUp` steps by key in that
    // state alone.
    if (slides._canSlide() && isPaused) {
      after.push('SLIDETILE_SCROLL_BACK', 'SLIDETILE_SCROLL_FORWARD');
    }
    const lines = [
      ...before.map((key) => getText(key)),
      this.describeShown(isPaused),
      ...after.map((key) => getText(key)),
      getText('SLIDETILE_ACTIVATE'),
    ];
    this.text.setText(slides._getShownTile() ? lines.join('\n') : '');
  }

  /** For the arrows: the shown tile alone. */
  tellPosition(): void {
    // Passing true picks the wording for a pause, whatever the state of the cycle.
    this.text.setText(this.describeShown(true));
  }

  clear(): void {
    this.text.setText('');
  }

  private describeShown(isPaused: boolean): string {
    const { slides } = this;
    const key = isPaused ? 'SLIDETILE_INSTANCE_FOCUS_PAUSE' : 'SLIDETILE_INSTANCE_FOCUS_SCROLL';
    // Positions are told from one: index 0 of 3 tiles passes 1 and 3.
    const position = getText(key, slides._show.index + 1, slides.getTiles().length);
    // Line breaks within the tile's text become spaces, which leaves the breaks set by `update` as
    // the ones between its lines.
    return `${position} ${slides._getShownTile()?._getAriaText(true) ?? ''}`.replace(/\s/g, ' ');
  }
}

export default SlideDescription;
