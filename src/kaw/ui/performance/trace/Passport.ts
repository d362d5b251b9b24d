import toHex from '../../../base/strings/toHex.ts';

/** Identifies the requests of one page and one interaction to the servers that write traces. */

let traceFlags = 0;
let transactionId = createId();

const Passport = {
  /** How much the servers are to write; 0 leaves it to them. */
  getTraceFlags: (): number => traceFlags,

  setTraceFlags(flags: number): void {
    traceFlags = flags;
  },

  getTransactionId: (): string => transactionId,

  /** Begins a new transaction, to which all later requests belong. */
  createTransaction(): string {
    transactionId = createId();
    return transactionId;
  },

  createId,

  /** The value of the request header: its parts in hexadecimal digits, joined by hyphens. */
  header: (flags: number, rootId: string, transaction: string): string =>
    [toHex(flags, 4), rootId, transaction].join('-'),
};

/** 32 hexadecimal digits. */
function createId(): string {
  return Array.from({ length: 4 }, () => toHex(Math.floor(Math.random() * 2 ** 32), 8)).join('');
}

export default Passport;
