import directionMarks from '../../../base/strings/directionMarks.ts';
import deepEqual from '../../../base/util/deepEqual.ts';
import type { BindingPart, PropertyBindingInfo } from '../../base/bindingRecords.ts';
import type { DataSection } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import awaitedModels from './awaitedModels.ts';
import BindingHelper from './BindingHelper.ts';
import type { DataError } from './dataTypes.ts';
import mapLeaves from './mapLeaves.ts';
import { SimpleControl } from './SimpleControl.ts';

/** With these a user, or the page around the card, picks a record. */
const PICKING = new Set<string | undefined>(['filters', 'paginator', 'context']);

/**
 * A data section whose bindings follow the models of the card. Each is bound by itself, so a value
 * keeps its type, and one that lacks its model costs no other its value.
 */
export class BoundSection {
  /** The models that the section reads; the default model has no name. */
  readonly modelNames = new Set<string | undefined>();
  readonly #card: Card;
  readonly #controls: SimpleControl[] = [];
  /** The section with a control in place of each binding, or a function where that reads no data. */
  readonly #shape: unknown;
  /** Have the values by which the record is picked, and those that the card's form gives. */
  readonly #picked = new SimpleControl();
  readonly #typed = new SimpleControl();
  /** With which the data was asked for last. */
  valuesRead: readonly unknown[] = [];

  constructor({ mockData: _, ...section }: DataSection, card: Card, onChange: () => void) {
    this.#card = card;
    const namespaces = card.getBindingNamespaces();
    const path = card.getBindingContext()?.getPath() ?? '/';
    const parts: BindingPart[] = [];

    const bind = (leaf: unknown) => {
      const info = typeof leaf === 'string' ? BindingHelper.read(leaf, namespaces) : leaf;
      if (!BindingHelper.isBindingInfo(info)) {
        return info;
      }

      if (info.parts?.length === 0) {
        // what reads no data, as an expression over the present day, is computed for each load
        return () => info.formatter?.();
      }
      const control = new SimpleControl();
      const names = BindingHelper.getModelNames(info);
      this.#controls.push(control);
      control.follow(forRequest(info), card, path);

      // what reads the model that it fills would load again after every answer
      if (section.name && names.includes(section.name)) {
        control.unbindProperty('resolved', true);
      } else {
        control.onResolved = onChange;
        names.forEach(this.modelNames.add, this.modelNames);
        parts.push(...BindingHelper.getParts(info));
      }
      return control;
    };
    this.#shape = mapLeaves(section, bind, BindingHelper.isBindingInfo);
    const collect = (control: SimpleControl, isWanted: (part: BindingPart) => boolean) => {
      const own = parts.filter(isWanted);
      if (own.length > 0) {
        control.follow({ parts: own, formatter: (...values) => values }, card, path);
      }
    };
    collect(this.#picked, ({ model }) => PICKING.has(model));
    collect(this.#typed, ({ model }) => model === 'form');
  }

  /** A copy of the section with the present values. */
  resolve(): DataSection {
    const fill = (leaf: unknown) => {
      if (typeof leaf === 'function') {
        return leaf();
      }
      return leaf instanceof SimpleControl ? copy(leaf.getResolved()) : leaf;
    };
    return mapLeaves(this.#shape, fill) as DataSection;
  }

  /**
   * Why a value is absent that the section reads: the data that should have brought it has failed. Models that
   * the section doesn't wait for don't count, since their data may have failed for want of this.
   */
  findFailure(isIgnored: (modelName: string | undefined) => boolean): DataError | undefined {
    for (const control of this.#controls) {
      const failure =
        awaitedModels.findFailure(control, 'resolved', isIgnored) ??
        (isIgnored('filters') ? undefined : this.#findFailedFilter(control));
      if (failure) {
        return failure;
      }
    }
    return undefined;
  }

  /** The present values are those against which `hasChanged` compares. */
  markAsRead(): void {
    this.valuesRead = this.#getValues().map(copy);
  }

  /** Of the present values, those by which the record is picked. */
  getPicked(): unknown {
    return this.#picked.getResolved();
  }

  /** Of the present values, those that the card's form gives. */
  getTyped(): unknown {
    return this.#typed.getResolved();
  }

  /** Whether it is asked for by that field of the form. */
  readsField(id: string): boolean {
    const parts = this.#typed.getBindingInfo('resolved')?.parts ?? [];
    return parts.some(({ path }) => path?.split('/')[1] === id);
  }

  hasChanged(since = this.valuesRead): boolean {
    return !deepEqual(this.#getValues(), since, 100);
  }

  destroy(): void {
    for (const control of [...this.#controls, this.#picked, this.#typed]) {
      control.destroy();
    }
  }

  #findFailedFilter(control: SimpleControl): DataError | undefined {
    const paths = control.getBindingInfo('resolved')?.parts?.map(({ path }) => path);
    return this.#card
      .getFilters()
      .find((filter) => paths?.includes(`/${filter.getKey()}/selectedItem/key`))
      ?.findFailure();
  }

  #getValues(): unknown[] {
    return this.#controls.map((control) => control.getResolved());
  }
}

export default BoundSection;

function forRequest(info: PropertyBindingInfo): PropertyBindingInfo {
  const { formatter } = info;
  return formatter
    ? {
        ...info,
        formatter(...values) {
          return directionMarks.leaveOut(() => formatter.apply(this, values));
        },
      }
    : info;
}

function copy(value: unknown): unknown {
  return mapLeaves(value, (leaf) => leaf);
}
