import Localization from '../../../../base/i18n/Localization.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import Keys from '../../../../ui/events/KeyCodeTable.ts';

interface Place {
  row?: number;
  col?: number;
  f?: number;
}

/** Moves the focus among facets, by where `facetLayout` says they are. One of them is a stop of the Tab key. */
export class FacetNavigation {
  private readonly getRoot: () => HTMLElement | null;
  /** The id of the facet that is the stop. */
  private currentId: string | undefined;
  private previousKey: number | undefined;
  private previousFacet: HTMLElement | undefined;

  constructor(getRoot: () => HTMLElement | null) {
    this.getRoot = getRoot;
  }

  /** After a rendering. */
  anchor(facets: HTMLElement[]): void {
    const current = facets.find((facet) => facet.id === this.currentId) ?? facets[0];
    for (const facet of facets) {
      facet.removeAttribute('tabindex');
    }
    current?.setAttribute('tabindex', '0');
    this.currentId = current?.id;
  }

  /** Keys that are pressed inside a facet belong to what is there. */
  handleKey(event: ControlEvent, facet: HTMLElement | null): void {
    if (!facet || event.target !== facet) {
      return;
    }
    const key = event.which!;
    const targets = this.findTargets(key, facet);
    if (targets) {
      event.preventDefault();
      this.move(facet, targets);
    }
    this.previousKey = key;
    this.previousFacet = facet;
  }

  /** Nothing for keys that have no meaning here. */
  private findTargets(key: number, facet: HTMLElement): HTMLElement[] | undefined {
    const [row, col, f] = ['row', 'col', 'f'].map((name) => Number(facet.dataset[name]));
    const [back, forth] = Localization.getRTL()
      ? [Keys.ARROW_RIGHT, Keys.ARROW_LEFT]
      : [Keys.ARROW_LEFT, Keys.ARROW_RIGHT];

    switch (key) {
      case Keys.ARROW_UP:
        return this.find({ row: row - 1, col });
      case Keys.ARROW_DOWN:
        return this.find({ row: row + 1, col });
      case back:
        return this.findWayBack(forth, facet) ?? this.find({ col: col - 1, f });
      case forth:
        return this.findWayBack(back, facet) ?? this.find({ col: col + 1, f });
      case Keys.HOME:
        return this.query('[data-home]');
      case Keys.END:
        return this.query('[data-end]');
      default:
        return undefined;
    }
  }

  /** There and back again leads to the facet where it began. */
  private findWayBack(oppositeKey: number, facet: HTMLElement): HTMLElement[] | undefined {
    const previous = this.previousFacet;
    const isWayBack = this.previousKey === oppositeKey && previous?.isConnected;
    return isWayBack && previous !== facet ? [previous] : undefined;
  }

  private find(place: Place): HTMLElement[] {
    return this.query(
      Object.entries(place)
        .map(([name, value]) => `[data-${name}="${value}"]`)
        .join(''),
    );
  }

  private query(selector: string): HTMLElement[] {
    return [...(this.getRoot()?.querySelectorAll<HTMLElement>(selector) ?? [])];
  }

  private move(from: HTMLElement, [target]: HTMLElement[]): void {
    if (target && target !== from) {
      from.removeAttribute('tabindex');
      target.setAttribute('tabindex', '0');
      target.focus();
      this.currentId = target.id;
    }
  }
}

export default FacetNavigation;
