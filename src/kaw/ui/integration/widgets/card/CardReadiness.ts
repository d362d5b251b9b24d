/**
 * Counts the events by which the parts of a card say that they are ready. Each processing is a
 * generation of its own: what a part of an earlier one reports doesn't count.
 */
import type { Card } from '../Card.ts';

const EVENTS = [
  '_dataReady',
  '_dataPassedToContent',
  '_headerReady',
  '_filterBarReady',
  '_contentReady',
  '_paginatorReady',
] as const;

export type ReadinessEvent = (typeof EVENTS)[number];

export class CardReadiness {
  private readonly card: Card;
  /** Stands for the generation too. */
  private awaited: Set<ReadinessEvent> | undefined;
  private hasRunReadyStep = false;
  /** The generation at whose end all data is loaded once more. */
  private refreshed: object | undefined;

  constructor(card: Card) {
    this.card = card;
  }

  /** A change of state that has not been told yet is told by the ready step. */
  restart(): void {
    clearTimeout(this.card._stateTimer);
    this.awaited = new Set(EVENTS);
    this.hasRunReadyStep = false;
  }

  /** A new generation loads all data, so the wish ends with the present one. */
  refreshOnceReady(): void {
    this.refreshed = this.awaited;
  }

  isReady(): boolean {
    return this.hasRunReadyStep;
  }

  isDataReady(): boolean {
    return !!this.awaited && !this.awaited.has('_dataReady');
  }

  /** Fires the events on the card. After the last one the card is ready, once this call is over. */
  report(...events: ReadinessEvent[]): void {
    const { awaited } = this;
    for (const event of events) {
      this.card.fireEvent(event);
      if (awaited?.delete(event) && awaited.size === 0) {
        Promise.resolve().then(() => awaited === this.awaited && this.runReadyStep());
      }
    }
  }

  reportAll(): void {
    this.report(...(this.awaited ?? []));
  }

  /** A function that reports the events for as long as the present generation lasts. */
  reporter(...events: ReadinessEvent[]): () => void {
    const { awaited } = this;
    return () => {
      if (awaited === this.awaited) {
        this.report(...events);
      }
    };
  }

  destroy(): void {
    this.awaited = undefined;
    this.hasRunReadyStep = false;
  }

  private runReadyStep(): void {
    this.hasRunReadyStep = true;
    this.card.fireEvent('_ready');
    this.card._filters.reportWithData();
    if (this.refreshed === this.awaited) {
      this.card.refreshData();
    }
  }
}

export default CardReadiness;
