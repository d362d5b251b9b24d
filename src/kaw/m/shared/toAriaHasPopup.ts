import type { HasPopup } from '../../ui/core/library.ts';

/** The value of "aria-haspopup"; null writes none. */
function toAriaHasPopup(kind: HasPopup): string | null {
  return kind === 'None' ? null : kind.toLowerCase();
}

export default toAriaHasPopup;
