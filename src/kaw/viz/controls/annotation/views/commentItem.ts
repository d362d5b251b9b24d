import sanitizeHTML from '../../../../base/security/sanitizeHTML.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import createPart from '../../common/utils/createPart.ts';
import type { Comment } from '../models/Comment.ts';

const { ANNOTATION_PREFIX: NOTE, COMMON_PREFIX } = CSSConst;

/** One comment in the box of its data point. Its text may have come with a saved chart. */
function commentItem(comment: Comment, remove: () => void): JQuery<HTMLElement> {
  const remove$ = createPart(`${NOTE}remove ${COMMON_PREFIX}icon`, 'span').on('click', (event) => {
    event.stopPropagation();
    remove();
  });
  const header$ = createPart(`${NOTE}header`)
    .append(createPart(`${NOTE}time`, 'span').attr('id', 'createTime').text(comment.createTime()))
    .append(remove$);
  return createPart(`${NOTE}item`).append(
    header$,
    createPart(`${NOTE}text`).html(sanitizeHTML(comment.text())),
  );
}

export default commentItem;
