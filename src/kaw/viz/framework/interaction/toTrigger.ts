/*
 * Normalizes an entry field by field: missing targets or chart types widen to "*", missing
 * exclusions and hooks become null, and `isLeading` appears only when truthy.
 */
import type { Names, Trigger, TriggerEntry } from './types.ts';

/** Brings an entry of a behaviour table into the one form that the routing reads. */
function toTrigger(entry: TriggerEntry): Trigger {
  return {
    name: entry.name,
    targets: allOrList(entry.targets),
    excludeTargets: listOf(entry.excludeTargets),
    supportedChartTypes: allOrList(entry.supportedChartTypes),
    onAfterRegistered: functionOrNull(entry.onAfterRegistered),
    onBeforeUnregistered: functionOrNull(entry.onBeforeUnregistered),
    ...(entry.isLeading && { isLeading: true }),
  };
}

/**
 * Only the bare string means all: "bar" gives ["bar"], while ["*"] stays a list.
 */
function allOrList(names: Names | null | undefined): '*' | readonly string[] | null {
  return (names ?? '*') === '*' ? '*' : listOf(names);
}

function listOf(names: Names | null | undefined): readonly string[] | null {
  if (typeof names === 'string') {
    return [names];
  }
  // An array is handed on uncopied, so the trigger shares it with its entry.
  return Array.isArray(names) ? names : null;
}

function functionOrNull<T>(hook: T | null | undefined): T | null {
  return typeof hook === 'function' ? hook : null;
}

export default toTrigger;
