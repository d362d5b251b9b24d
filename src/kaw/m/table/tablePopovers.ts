/** The popovers that tables open. What they are made of is loaded when the first one is needed. */
import type { ResourceBundle } from '../../base/i18n/ResourceBundle.ts';
import Log from '../../base/Log.ts';
import requireModule from '../../base/util/requireModule.ts';
import type { AggregationBindingInfo } from '../../ui/base/bindingRecords.ts';
import type { Control } from '../../ui/core/Control.ts';
import { InvisibleMessage } from '../../ui/core/InvisibleMessage.ts';
import { Lib } from '../../ui/core/Lib.ts';
import syncStyleClass from '../../ui/core/syncStyleClass.ts';
import type { Popover } from '../Popover.ts';
import getText from '../shared/getText.ts';

/**
 * Makes and fills two kinds of popovers, loading their control classes on demand, which is why
 * callers get promises. The one for the selection limit is made once and shared through two module
 * variables: one holds the promise for those who need it, the other the finished popover for those
 * who only want to close it. The one for several units is made for each id, or an existing one is
 * bound anew.
 */
export interface SelectAllPopover {
  oSelectAllNotificationPopover: Popover;
  oResourceBundle: ResourceBundle;
}

export interface MultiUnitSettings {
  /** Shown in each row. */
  listItemContentTemplate: Control;
  itemsBindingInfo: AggregationBindingInfo;
  /** The popover follows its density. */
  control: Control;
  grandTotal?: boolean;
}

/**
 * Set only once its classes are loaded, so hiding can look at it without causing a load.
 */
let limitPopover: Popover | undefined;
/**
 * Holds the promise and not the popover, so calls that come during loading share one creation.
 */
let limitPopoverReady: Promise<SelectAllPopover> | undefined;

const tablePopovers = {
  /** There is one for all tables. */
  getSelectAllPopover(): Promise<SelectAllPopover> {
    limitPopoverReady ??= createLimitPopover();
    return limitPopoverReady;
  },

  /** Tells that only so many rows were selected. Without an opener, only the text changes. */
  showSelectionLimitPopover(count: number, opener?: Control): void {
    // Runs after the promise settles, even if the popover already exists, so the opener is checked
    // here and not at the call: it may be destroyed by then.
    const show = ({ oSelectAllNotificationPopover: popover }: SelectAllPopover) => {
      const text = getText('TABLE_SELECT_LIMIT', count);
      popover.getContent()[0].setProperty('text', text);
      if (opener && !opener.isDestroyed()) {
        // Attached before openBy so that the event can't be missed, and for one opening only, or
        // each later opening would repeat this text too.
        popover.attachEventOnce('afterOpen', () =>
          InvisibleMessage.getInstance().announce(text, 'Polite'),
        );
        popover.openBy(opener);
      }
    };
    // The caller gets no promise, so failures of loading and of showing both end in the log.
    tablePopovers
      .getSelectAllPopover()
      .then(show)
      .catch((error) => Log.error("The selection limit can't be shown", error, 'kaw.m.table.Util'));
  },

  hideSelectionLimitPopover(): void {
    // Does nothing while the popover is still loading.
    if (limitPopover?.isOpen()) {
      limitPopover.close();
    }
  },

  /** Lists the amounts of a cell in their several units. With an id, a new popover is made. */
  async createOrUpdateMultiUnitPopover(
    popoverOrId: Popover | string,
    { listItemContentTemplate, itemsBindingInfo, control, grandTotal }: MultiUnitSettings,
  ): Promise<Popover> {
    const popover =
      typeof popoverOrId === 'string' ? await createMultiUnitPopover(popoverOrId) : popoverOrId;
    const Item = await requireModule('kaw/m/CustomListItem');
    const template = new Item({ content: listItemContentTemplate });

    // Expects the list as first content, as createMultiUnitPopover puts it there; a popover handed
    // in must be built alike. The template is spread last, so it wins over one in the binding
    // info.
    popover
      .getContent()[0]
      .bindAggregation('items', { ...itemsBindingInfo, template, templateShareable: false });
    syncStyleClass('kawUiSizeCompact', control, popover);
    popover.setTitle(getText(grandTotal ? 'TABLE_MULTI_TOTAL_TITLE' : 'TABLE_MULTI_GROUP_TITLE'));
    popover.setPlacement(grandTotal ? 'VerticalPreferredTop' : 'VerticalPreferredBottom');
    return popover;
  },
};

async function createLimitPopover(): Promise<SelectAllPopover> {
  // The names on the left must keep the order of the modules. If one fails to load, nothing is
  // created.
  const [Popover, Bar, HBox, Title, Icon, Text] = await Promise.all([
    requireModule('kaw/m/Popover'),
    requireModule('kaw/m/Bar'),
    requireModule('kaw/m/HBox'),
    requireModule('kaw/m/Title'),
    requireModule('kaw/ui/core/Icon'),
    requireModule('kaw/m/Text'),
  ]);
  const heading = new HBox({
    renderType: 'Bare',
    justifyContent: 'Center',
    alignItems: 'Center',
    items: [
      new Icon({ src: 'kaw-icon://message-warning', color: 'Critical' }).addStyleClass(
        'kawUiTinyMarginEnd',
      ),
      new Title({ text: getText('TABLE_SELECT_LIMIT_TITLE'), level: 'H2' }),
    ],
  });
  // The text starts empty; showSelectionLimitPopover fills it as the first content before each
  // opening.
  limitPopover = new Popover({
    customHeader: new Bar({ contentMiddle: heading }),
    content: new Text(),
  });
  limitPopover.addStyleClass('kawUiContentPadding');
  return {
    oSelectAllNotificationPopover: limitPopover,
    oResourceBundle: Lib.getResourceBundleFor('kaw.m'),
  };
}

async function createMultiUnitPopover(id: string): Promise<Popover> {
  const [Popover, List] = await Promise.all([
    requireModule('kaw/m/Popover'),
    requireModule('kaw/m/List'),
  ]);
  // For the id 'sum' the list is 'sum-detailsList' and takes its label from 'sum-title'.
  const content = new List(`${id}-detailsList`, {
    showSeparators: 'None',
    ariaLabelledBy: `${id}-title`,
  });
  return new Popover({ id, content: content.addStyleClass('kawUiContentPadding') }).addStyleClass(
    'kawMMultiUnitPopover',
  );
}

export default tablePopovers;
