/** Lets a card in the data mode Auto begin when it first comes into view. */
import type { Card } from '../widgets/Card.ts';

/** The part of the card that has to show. */
const THRESHOLD = 0.1;

export class CardObserver {
  private readonly card: Card;
  private observer: IntersectionObserver | undefined;
  private element: Element | undefined;
  /** The root element that has been in view. */
  private seen: Element | undefined;

  constructor(card: Card) {
    this.card = card;
  }

  /** A root element that has been seen is not observed again; a new one has yet to be seen. */
  observe(element: Element): void {
    if (!canObserve() || element === this.element || element === this.seen) {
      return;
    }
    this.observer ??= new IntersectionObserver((entries) => this.onReport(entries), {
      threshold: THRESHOLD,
    });
    this.unobserve(this.element);
    this.observer.observe(element);
    this.element = element;
    this.seen = undefined;
  }

  unobserve(element: Element | null | undefined): void {
    if (element && element === this.element) {
      this.observer?.unobserve(element);
      this.element = undefined;
    }
  }

  /** Where nobody can tell what is in view, every card is. */
  isIntersected(): boolean {
    return !!this.seen || !canObserve();
  }

  loadManifest(): void {
    this.unobserve(this.card.getDomRef());
    this.card.refresh();
  }

  destroy(): void {
    this.observer?.disconnect();
    this.observer = undefined;
    this.element = undefined;
  }

  private onReport(entries: IntersectionObserverEntry[]): void {
    if (entries.some(({ target, isIntersecting }) => isIntersecting && target === this.element)) {
      this.seen = this.element;
      this.loadManifest();
    }
  }
}

export default CardObserver;

function canObserve(): boolean {
  return typeof IntersectionObserver === 'function';
}
