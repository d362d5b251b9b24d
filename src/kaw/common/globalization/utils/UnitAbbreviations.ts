const DEFAULTS = { thousands: 'K', millions: 'M', billions: 'B', trillions: 'T' };
const NAMES = ['thousands', 'millions', 'billions', 'trillions'] as const;

/** The letters that stand for large powers of ten. */
export class UnitAbbreviations {
  thousands = DEFAULTS.thousands;
  millions = DEFAULTS.millions;
  billions = DEFAULTS.billions;
  trillions = DEFAULTS.trillions;

  toObject(): typeof DEFAULTS {
    const { thousands, millions, billions, trillions } = this;
    return { thousands, millions, billions, trillions };
  }

  /** Takes the texts of a record, or the defaults for null, and answers whether any is new. */
  copyFromObject(record: Partial<Record<keyof typeof DEFAULTS, unknown>> | null): boolean {
    let changed = false;
    for (const name of NAMES) {
      const text = (record ?? DEFAULTS)[name];
      if (typeof text === 'string' && text !== this[name]) {
        this[name] = text;
        changed = true;
      }
    }
    return changed;
  }
}

export default UnitAbbreviations;
