/*
 * Opens a popover at a link with the whole text of its value and a button that selects or
 * deselects it through the quadrant. At most one popover is kept: opening another and closing the
 * present one both go through close, which destroys it.
 */
import { Bar } from '../../../../m/Bar.ts';
import { Button } from '../../../../m/Button.ts';
import { Popover } from '../../../../m/Popover.ts';
import { Text } from '../../../../m/Text.ts';
import withTexts from '../util/withTexts.ts';
import type { TargetFilterLink } from './TargetFilterLink.ts';
import type { TargetFilterQuadrant } from './TargetFilterQuadrant.ts';

/** Shows a value that is cut off, and selects it from there. */
export class FullText {
  private readonly quadrant: TargetFilterQuadrant;
  private popover: Popover | undefined;

  constructor(quadrant: TargetFilterQuadrant) {
    this.quadrant = quadrant;
  }

  close(): void {
    this.popover?.destroy();
    this.popover = undefined;
  }

  /** Texts go through setters: as settings, those with braces would be read as bindings. */
  open(link: TargetFilterLink): void {
    // The id of the popover is the same at each opening, so the former one has to be gone before
    // the next is created.
    this.close();
    const { quadrant } = this;
    // Read now and kept for the press, because a new answer of the service may give the link
    // another value while the popover is open.
    const [key, value] = [link.getKey(), quadrant._readValue(link)];
    const action = link.getEmphasized() ? 'DESELECT' : 'SELECT';
    const popover = new Popover(quadrant.getId('popover'), {
      placement: 'Vertical',
      content: new Text({ wrapping: true })
        .setText(value.text)
        .addStyleClass('kawSuiteUiTFPopoverText'),
      footer: new Bar({
        contentRight: [
          withTexts(
            new Button({
              type: 'Emphasized',
              press: () => {
                quadrant._toggle(key, value);
                popover.close();
              },
            }),
            { text: `TARGETFILTER_BUTTON_${action}` },
          ),
          withTexts(new Button({ press: () => popover.close() }), {
            text: 'TARGETFILTER_BUTTON_CANCEL',
          }),
        ],
      }),
      afterClose: () => this.close(),
    });
    this.popover = popover.addStyleClass('kawSuiteUiTFPopover');
    popover.setTitle(quadrant._chooser.getValue());
    popover.openBy(link);
    popover.getDomRef()?.setAttribute('role', 'alert');
    popover.getDomRef()?.removeAttribute('aria-label');
  }
}

export default FullText;
