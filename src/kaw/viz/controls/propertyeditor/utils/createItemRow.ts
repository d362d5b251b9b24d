import CSSConst from '../../common/constants/CSSConst.ts';
import createPart from '../../common/utils/createPart.ts';

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;

/** A row of cells for the controls of the property editor. Only the first cell may wrap. */
function createItemRow(
  parent$: JQuery<HTMLElement>,
  count: number,
  className = '',
): JQuery<HTMLElement> {
  const row$ = createPart(className && EDITOR + className).appendTo(parent$);
  for (let index = 0; index < count; index++) {
    createPart(`${EDITOR}view-item-cell${index === 0 ? '-wrap' : ''}`).appendTo(row$);
  }
  return row$;
}

export default createItemRow;
