import LangManager from '../../../framework/common/lang/LangManager.ts';
import type { LabelColumn } from '../../data/types.ts';

/** The names of the dimensions of an axis, as its title: "Country / City - Measure Names". */
function axisTitle(columns: readonly LabelColumn[]): string {
  const pieces = columns.map(({ col, type }, index) => {
    const next = columns[index + 1];

    if (type === 'MND') {
      const names = LangManager.get('IDS_DEFAULTMND');
      return index === 0 ? names + (next ? ' - ' : '') : ` - ${names}`;
    }
    const isEmpty = col.val === null || col.val === '';
    const name = isEmpty ? LangManager.get('IDS_ISNOVALUE') : String(col.val);
    return next && next.type !== 'MND' ? `${name} / ` : name;
  });
  return pieces.join('');
}

export default axisTitle;
