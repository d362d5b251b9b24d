import leadsUp from '../../../../base/security/leadsUp.ts';
import sameServer from '../../../../base/security/sameServer.ts';
import dataText from '../dataText.ts';

/** It is no URL, so nothing can come from there. */
const NOWHERE = 'https://';

/** In "{}/manifest.json" and "{}?v=2" the value is an address itself, and may lead anywhere. */
const IS_ADDRESS = /^\{\}([/?#{]|$)/;

/** As "https://other.example/gift", or behind a "/" that is left out. */
const NAMES_SERVER = /^\s*(\\|([^/\\?#]*:)?[/\\]{2})/;

const keepInPlace = Object.assign(
  /**
   * The address of a child card or its payload, once it is filled with data. `written` is what its author says, with
   * "{}" for each value. A manifest is code, so a value only picks something in the folder in which it stands, as in
   * "forms/{}.json", "../{}.json" and "{}-form.json". What it says behind a "?" leads nowhere.
   */
  (filled: unknown, written: string): unknown => {
    if (typeof filled !== 'string' || !written.includes('{}') || IS_ADDRESS.test(written)) {
      return filled;
    }
    const address = dataText.decode(filled);
    const [start] = written.split(/\{\}|[?#]/, 1);
    const picked = address.slice(start.lastIndexOf('/') + 1);
    const isInPlace =
      !leadsUp(`x/${picked}`) && !NAMES_SERVER.test(picked) && sameServer(address, start);
    return isInPlace ? filled : NOWHERE;
  },
  {
    /** Stands for an address that data has led out of its place. */
    NOWHERE,
  },
);

export default keepInPlace;
