/** Gives the values that the bindings in a part of the manifest have right now. */
import Log from '../../../base/Log.ts';
import directionMarks from '../../../base/strings/directionMarks.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { PropertyBindingInfo } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Model } from '../../model/Model.ts';
import type { CardAction } from '../manifest.ts';
import BindingHelper from './BindingHelper.ts';
import keepInPlace from './request/keepInPlace.ts';
import { SimpleControl } from './SimpleControl.ts';

interface Resolution {
  source: Model | ManagedObject;
  path: string;
  ignoreTexts: boolean;
}

const MAX_LEVEL = 30;

/** Members that hold addresses and data. */
const UNREAD = /^(?:actions|url|.*src)$/i;

/** Serves one resolution after the other; a formatter that resolves something gets another. */
let idleControl: SimpleControl | undefined;

const BindingResolver = {
  resolveValue,

  /** The same for what nobody reads: the parameters of an action, a request, a path. */
  resolveData<Value>(...args: Parameters<typeof resolveValue<Value>>): Value {
    return directionMarks.leaveOut(() => resolveValue(...args));
  },
};

export default BindingResolver;

/**
 * A copy of the value with each binding replaced by its value in the model, or in the models that
 * the control sees. Relative paths start at `path`. With `ignoreTexts`, texts are not read as bindings.
 */
function resolveValue<Value>(
  value: Value,
  source?: Model | ManagedObject | null,
  path?: string | null,
  ignoreTexts = false,
): Value {
  return source ? (walk(value, { source, path: path || '/', ignoreTexts }, 0) as Value) : value;
}

function walk(value: unknown, resolution: Resolution, level: number): unknown {
  if (level === MAX_LEVEL) {
    Log.warning(
      'BindingResolver maximum level processing reached. Please check for circular dependencies.',
    );
    return value;
  }

  const isText = typeof value === 'string' && !resolution.ignoreTexts;
  const meant = isText ? BindingHelper.read(value) : value;
  if (BindingHelper.isBindingInfo(meant)) {
    return resolveBinding(meant, resolution);
  }
  if (Array.isArray(value)) {
    return value.map((entry) => walk(entry, resolution, level + 1));
  }
  if (isPlainObject(value)) {
    const members = Object.entries(value).map(([name, member]) => {
      const resolve = () => walk(member, resolution, level + 1);
      const resolved = UNREAD.test(name) ? directionMarks.leaveOut(resolve) : resolve();
      return [name, name === 'actions' ? withDisabled(resolved, member) : resolved];
    });
    return withChildInPlace(Object.fromEntries(members), value);
  }
  return value;
}

/** Only where an action opens a card is the parameter `manifest` an address. Elsewhere it can be that of a ship. */
function withChildInPlace(record: CardAction, { parameters: written }: CardAction): CardAction {
  const { type, parameters } = record;
  if (type !== 'ShowCard' || !written?.manifest) {
    return record;
  }
  const manifest = keepInPlace(parameters?.manifest, toTemplate(written.manifest));
  return { ...record, parameters: { ...parameters, manifest } };
}

/** A text with "{}" for each of its bindings. Without fragments, the binding is all of the text. */
function toTemplate(written: unknown): string {
  const meant = typeof written === 'string' ? BindingHelper.read(written) : written;
  const fragments = BindingHelper.isBindingInfo(meant) && meant.formatter?.textFragments;
  return Array.isArray(fragments)
    ? fragments.map((fragment) => (typeof fragment === 'number' ? '{}' : fragment)).join('')
    : '{}';
}

/** An action whose `enabled` is bound to nothing is disabled. Without the member it would pass for enabled. */
function withDisabled(resolved: unknown, written: unknown): unknown {
  if (!Array.isArray(resolved) || !Array.isArray(written)) {
    return resolved;
  }
  return resolved.map((action, index) =>
    written[index]?.enabled ? { ...action, enabled: action?.enabled ?? false } : action,
  );
}

function resolveBinding(info: PropertyBindingInfo, { source, path }: Resolution): unknown {
  const control = idleControl ?? new SimpleControl();
  idleControl = undefined;
  try {
    control.follow(info, source, path);
    return control.getResolved();
  } finally {
    control.release();
    idleControl = control;
  }
}
