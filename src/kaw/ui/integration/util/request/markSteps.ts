import leadsUp from '../../../../base/security/leadsUp.ts';
import BindingHelper from '../BindingHelper.ts';

/** What may stand before the value in "../{kind}.json". */
const STEPS = /^(\.{0,2}\/)*$/;

/**
 * What follows the name in "{kind}.json" and "{kind}Form.json". In "{folder}/manifest.json", "{url}?v=2" and
 * "{base}forms/lunch.json" the value is an address itself.
 */
const REST_OF_NAME = /^[-._A-Z]/;

/** As in "https://other.example/gift.json", or behind a "/" that is left out. */
const SERVER = /^\s*([^/\\]*:)?[/\\]{2}/;

/**
 * An address that is filled with data, as `written` says. Where the name of a file or folder stands at its start, nobody
 * could tell the steps or the server in that from the author's. So they get a name before them, by which `isDiverted`
 * finds them.
 */
function markSteps(address: unknown, written: unknown): unknown {
  const meant = typeof written === 'string' ? BindingHelper.read(written) : written;
  // a value that is all of the address may lead anywhere
  const fragments = BindingHelper.isBindingInfo(meant) && meant.formatter?.textFragments;
  if (typeof address !== 'string' || !Array.isArray(fragments)) {
    return address;
  }
  const [first, next] = fragments;
  const start = typeof first === 'string' ? first : '';
  const isName = start ? STEPS.test(start) : REST_OF_NAME.test(String(next));
  const rest = address.slice(start.length);
  const leadsAway = leadsUp(`x/${rest}`) || SERVER.test(address);
  return isName && leadsAway ? `${start}x/../${rest}` : address;
}

export default markSteps;
