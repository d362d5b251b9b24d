/*
 * Draws a tile that behaves as a link: a focusable root with a title part and an icon part inside.
 * The title serves both as the visible text and, where needed, in the label for assistive
 * technology.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { LaunchTile } from './LaunchTile.ts';
import getText from './util/getText.ts';

const CLASS = 'kawSuiteUiCommonsLaunchTile';

const LaunchTileRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tile: LaunchTile): void {
    const title = tile.getTitle() ?? '';
    // An empty tooltip also falls through, so a tile titled "Sales" is announced with the launch
    // text followed by "Sales".
    const label = tile.getTooltip_AsString() || `${getText('LAUNCHTILE_LAUNCH')} ${title}`;

    rm.openStart('div', tile).class(CLASS).class('kawSuiteUiCommonsPointer').attr('tabindex', 0);
    writeTooltip(rm, tile);
    rm.accessibilityState(tile, { role: 'link', live: 'assertive', label }).openEnd();

    rm.openStart('div', tile.getId('launchTileText')).class(`${CLASS}Title`).openEnd();
    rm.text(title).close('div');
    rm.openStart('div', tile.getId('launchTileIcon')).class(`${CLASS}Icon`).openEnd();
    rm.renderControl(tile._image).close('div').close('div');
  },
};

export default LaunchTileRenderer;
