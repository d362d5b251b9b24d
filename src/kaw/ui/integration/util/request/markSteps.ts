import leadsUp from '../../../../base/security/leadsUp.ts';
import BindingHelper from '../BindingHelper.ts';

/** What may stand before the value in "../{kind}.json". */
const STEPS = /^(\.{0,2}\/)*$/;

/**
 * An address that is filled with data, as `written` says. Where a value stands at its start, nobody could tell the steps
 * in that from the author's. So they get a name before them: the address is the same, and `isDiverted` finds them.
 */
function markSteps(address: unknown, written: unknown): unknown {
  const meant = typeof written === 'string' ? BindingHelper.read(written) : written;
  // a value that is all of the address may lead anywhere
  const fragments = BindingHelper.isBindingInfo(meant) && meant.formatter?.textFragments;
  if (typeof address !== 'string' || !Array.isArray(fragments)) {
    return address;
  }
  const start = typeof fragments[0] === 'string' ? fragments[0] : '';
  const rest = address.slice(start.length);
  return STEPS.test(start) && leadsUp(`x/${rest}`) ? `${start}x/../${rest}` : address;
}

export default markSteps;
