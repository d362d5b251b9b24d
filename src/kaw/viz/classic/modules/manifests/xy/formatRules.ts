/*
 * Holds the definition of the formatting rules as a module of its own. The plot settings have a
 * separate object with equal values, so a change to one does not reach the other.
 */
import type { PropertyDefinition } from '../../../manifests/types.ts';

/** The rules by which plots colour single data points. */
const formatRules: PropertyDefinition = {
  supportedValueType: 'Array',
  isExported: true,
  description:
    'Set the rules for conditional formatting. Each has a "condition", a list of records, and a "color". ' +
    'A record holds the wanted member, or a list of members, by dimension, and the wanted number, a list ' +
    'of numbers, or a range with "min" and "max", by measure. A rule applies to a data point that meets ' +
    'one of its conditions; of several that do, the last one counts.',
};

export default formatRules;
