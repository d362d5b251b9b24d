/*
 * Makes the "charteditor" entry with its text. It sets no click handler itself, so a click does
 * what is later given to clickHandler.
 */
import className from '../../common/utils/className.ts';
import menuItemTable from '../menuItemTable.ts';
import MenuItem, { type ProxyProvider } from './MenuItem.ts';

/** Opens the chart editor, where a host offers it. */
export class ChartEditorMenuItem extends MenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.ChartEditorMenuItem');
  }

  constructor(_proxy: ProxyProvider) {
    super('charteditor', menuItemTable.textOf('CHARTEDITOR'));
  }
}
export default ChartEditorMenuItem;
