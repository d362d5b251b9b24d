/** The buttons of a selected line. They stand over the picture, where the line was pressed. */
import jQuery from '../../../../../ui/dom/jQuery.ts';
import type { Line } from '../Line.ts';
import type { Point } from '../layout/Geometry.ts';

const CLASS = 'kawSuiteUiCommonsNetworkLineActionButtons';

export class LineButtons {
  readonly #line: Line;
  #place: Point | undefined;

  constructor(line: Line) {
    this.#line = line;
  }

  /** Without a place, they come back where they were. */
  show(place = this.#place): void {
    const line = this.#line;
    const layer = line._getGraph()?.getDomRef('tooltiplayer');
    this.hide();
    if (!layer || !place) {
      return;
    }
    this.#place = place;

    const container = document.createElement('div');
    container.id = line.getId('actionButtons');
    container.className = CLASS;
    container.style.left = `${place.x}px`;
    container.style.top = `${place.y}px`;
    layer.append(container);
    for (const button of line.getActionButtons()) {
      const id = line.getId(`action-${button.getId()}`);
      const options = {
        id,
        title: button.getTitle(),
        icon: button.getIcon(),
        enable: button.getEnabled(),
        click: () => button.firePress({ buttonElement: document.getElementById(id) }),
      };
      line._appendActionButton(options, jQuery(container));
    }
  }

  hide(): void {
    this.#line.getDomRef('actionButtons')?.remove();
  }

  areVisible(): boolean {
    return !!this.#line.getDomRef('actionButtons');
  }

  /** In the order in which the Tab key reaches them. */
  getEnabled(): HTMLElement[] {
    return this.#line
      .getActionButtons()
      .filter((button) => button.getEnabled())
      .map((button) => this.#line.getDomRef(`action-${button.getId()}`))
      .filter((element) => element !== null);
  }
}
export default LineButtons;
