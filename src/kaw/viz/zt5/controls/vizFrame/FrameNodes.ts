import Language from '../../../extapi/env/Language.ts';
import Constants from '../common/utils/Constants.ts';

export type ErrorType = keyof typeof Constants.ERROR_TYPE;

export interface Description {
  title?: string;
  detail?: string;
  message?: string;
}

const PARTS = ['title', 'detail', 'message'] as const;
const FOCUS_CLASS = 'kawMFocus';

/** The keys of the title and the detail. */
const TEXTS: Partial<Record<ErrorType, string[]>> = {
  INVALIDDATA: ['IDS_ERROR_INVALIDE_DATA', 'IDS_ERROR_INVALIDE_DATA_DESCRIPTION'],
  MULTIPLEUNITS: ['IDS_ERROR_INVALIDE_DATA', 'IDS_ERROR_INVALIDE_DATA_MULTIPLEUNITS'],
  NODATA: ['IDS_ERROR_ISNODATA'],
};

/**
 * What lies within the root element of a chart control: the container of the chart, and the block that
 * says why there is none. The renderer knows nothing of them, so they outlast its renderings.
 */
export class FrameNodes {
  readonly application = createPart('app');
  readonly container = createPart('viz-frame', this.application);
  private readonly _description = createPart('viz-description', this.application);
  private readonly _parts = PARTS.map((part) =>
    createPart(`viz-description-${part}`, this._description),
  );

  constructor() {
    this._description.tabIndex = 0;
    this._description.hidden = true;
    for (const type of ['focusin', 'focusout']) {
      this.container.addEventListener(type, (event) => {
        event.preventDefault();
        this.container.classList.toggle(FOCUS_CLASS, type === 'focusin');
      });
    }
  }

  /** In the charts' present language. A failure of no known type speaks for itself. */
  static describe(type: ErrorType, error: unknown): Description {
    const [title, detail] = TEXTS[type]?.map((key) => Language.getResourceString(key)) ?? [];
    return title ? { title, detail } : { message: String(error) };
  }

  /** Without a description the block is hidden. */
  showDescription(description?: Description): void {
    this._description.toggleAttribute('hidden', !description);
    if (!description) {
      return;
    }
    const { title, detail, message } = description;
    const label = [title && `${title}.`, detail, message].filter(Boolean).join(' ');

    this._description.setAttribute('aria-label', label);
    this._parts.forEach((element, index) => {
      element.textContent = description[PARTS[index]] ?? '';
      element.hidden = !element.textContent;
    });
  }

  /** What assistive technology calls the drawing. */
  setTitle(title: string): void {
    this.container.querySelector('.v-m-desc-title title')?.replaceChildren(title);
  }

  removeDrawing(): void {
    for (const drawing of Array.from(this.container.querySelectorAll('.v-info'))) {
      drawing.remove();
    }
  }
}

export default FrameNodes;

function createPart(name: string, parent?: HTMLElement): HTMLElement {
  const element = document.createElement('div');
  element.className = `${Constants.CSS_PREFIX}-${name}`;
  parent?.append(element);
  return element;
}
