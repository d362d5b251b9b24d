/*
 * Builds one announcement for a row by collecting candidate phrases in a fixed order, dropping
 * those that do not apply and joining the rest with " . ". The texts come from the bundle that the
 * caller passes in, except for the row's own group, content and highlight texts.
 */
import type { ResourceBundle } from '../../base/i18n/ResourceBundle.ts';
import MessageType from '../../ui/core/message/MessageType.ts';
import type { ListItemBase } from '../ListItemBase.ts';

/** What screen readers say of a row: its states, its group and its content. */
function describeRow(row: ListItemBase, bundle: ResourceBundle): string {
  const role = row.getListProperty('ariaRole');
  const type = row.getType();
  const counter = row.getCounter();
  const isSelected = row.getSelected();

  // A condition that fails leaves a falsy value, which the filter removes; a counter of 0 goes the
  // same way. "Not selected" is said only in the role `list`, and only of rows that could be
  // selected.
  return [
    isSelected && role !== 'tree' && bundle.getText('LIST_ITEM_SELECTED'),
    describeHighlight(row, bundle),
    row.getUnread() && row.getListProperty('showUnread') && bundle.getText('LIST_ITEM_UNREAD'),
    counter && bundle.getText('LIST_ITEM_COUNTER', [counter]),
    type === 'Navigation' && bundle.getText('LIST_ITEM_NAVIGATION'),
    (type === 'Active' || type === 'DetailAndActive') && bundle.getText('LIST_ITEM_ACTIVE'),
    row.getGroupAnnouncement(),
    row.getContentAnnouncement?.(bundle).trim(),
    role === 'list' &&
      row.isSelectable() &&
      !isSelected &&
      bundle.getText('LIST_ITEM_NOT_SELECTED'),
  ]
    .filter(Boolean)
    .join(' . ');
}

function describeHighlight(row: ListItemBase, bundle: ResourceBundle): string {
  const highlight = row.getHighlight();
  if (highlight === 'None') {
    return '';
  }
  // Only message types have a state text to fall back on. Any other highlight is silent unless the
  // row brings its own `highlightText`, which comes first in either case.
  const isMessage = Object.hasOwn(MessageType, highlight);
  return (
    row.getHighlightText() ||
    (isMessage ? bundle.getText(`LIST_ITEM_STATE_${highlight.toUpperCase()}`) : '')
  );
}

export default describeRow;
