/** Writes a generic tile as a box. Tiles in LineMode have a renderer of their own. */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { GenericTile } from './GenericTile.ts';
import type { GenericTileBadge } from './GenericTileBadge.ts';
import GenericTileLineModeRenderer from './GenericTileLineModeRenderer.ts';
import renderTextPart from './shared/renderTextPart.ts';
import renderTileRoot from './tile/renderTileRoot.ts';

/**
 * Every class name of the placeholder starts with this; renderPlaceholder appends a part name and
 * the tile's frame type.
 */
const SHIMMER = 'kawMGTContentShimmerPlaceholder';

const GenericTileRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tile: GenericTile): void {
    // The check comes before the root is opened, so a LineMode tile is written wholly by the other
    // renderer and gets none of the parts below.
    if (tile.getMode() === 'LineMode') {
      GenericTileLineModeRenderer.render(rm, tile);
      return;
    }
    // The parts are written inside this callback, and their order here is their order in the
    // document: body, info, buttons, then the overlays and the badge.
    renderTileRoot(rm, tile, () => {
      if (tile._isIconMode()) {
        renderIconBody(rm, tile);
      } else {
        renderHeader(rm, tile);
        renderContents(rm, tile);
      }
      renderInfoContainer(rm, tile);
      renderButtons(rm, tile);
      renderStateOverlay(rm, tile);
      renderHoverOverlay(rm, tile);
      renderBadge(rm, tile, tile.getBadge());
    });
  },
};

/**
 * Has three outcomes. While the tile is loading, a placeholder with a text bar stands in for icon
 * and header together. Otherwise the header is written, below the icon frame once the icon is
 * loaded and below an icon-only placeholder until then.
 */
function renderIconBody(rm: RendererInterface, tile: GenericTile): void {
  if (tile.getState() === 'Loading') {
    renderPlaceholder(rm, tile, true);
    return;
  }
  if (tile.getIconLoaded()) {
    // A short badge takes the place of the icon: with a badge, null goes to renderControl instead
    // of the tile icon, so the frame holds one or the other.
    const badge = tile._getShortBadge();
    rm.openStart('div', tile.getId('icon')).class('kawMGTIconFrame');
    rm.style('background-color', tile._parts.iconBackground).openEnd();
    renderTextPart(rm, tile.getId('tileBadge'), 'kawMGTTileBadge', badge);
    rm.renderControl(badge ? null : tile._parts.tileIcon).close('div');
  } else {
    renderPlaceholder(rm, tile, false);
  }
  renderHeader(rm, tile);
}

/**
 * The frame type is part of nearly every class name, so each frame has its own set of styles. A
 * OneByOne frame, for example, gets kawMGTContentShimmerPlaceholderItemOneByOne on the outer
 * element and kawMGTContentShimmerPlaceholderRowsOneByOne on the inner one.
 */
function renderPlaceholder(rm: RendererInterface, tile: GenericTile, withText: boolean): void {
  const frame = tile.getFrameType();
  rm.openStart('div').class(`${SHIMMER}Item${frame}`).class(`${SHIMMER}WithDescription${frame}`);
  // The tag is still open here; classes can be added only until openEnd.
  if (frame === 'TwoByHalf' && !withText) {
    rm.class(`${SHIMMER}WithDescriptionTwoByHalfIconLoaded`);
  }
  rm.openEnd().openStart('div').class(`${SHIMMER}Rows${frame}`).openEnd();
  // One shimmering bar is written per entry: icon and text for a loading tile, the icon alone
  // where the real header follows.
  for (const part of withText ? ['Icon', 'ItemText'] : ['Icon']) {
    rm.openStart('div').class(`${SHIMMER}${part}${frame}`).class('kawMGTLoadingShimmer');
    rm.openEnd().close('div');
  }
  rm.close('div').close('div');
}

/**
 * Serves both bodies: the icon body calls it last, the ordinary one before the contents.
 */
function renderHeader(rm: RendererInterface, tile: GenericTile): void {
  const priority = tile._getPriority();

  rm.openStart('div').class('kawMGTHdrContent').openEnd().renderControl(tile._getHeaderImage());
  renderBox(rm, tile.getId('hdr-text'), 'kawMGTHdrTxt', [tile._parts.title]);
  // A priority displaces the subheader. A tile that has both shows only the priority text, with
  // its level as an additional class.
  if (priority) {
    rm.openStart('div', tile.getId('priority')).class('kawMTilePriority').class(priority.level);
    rm.openEnd().text(priority.text).close('div');
  } else if (tile.getSubheader()) {
    renderBox(rm, null, 'kawMGTSubHdrTxt', [tile._parts.subtitle]);
  }
  rm.close('div');
}

function renderContents(rm: RendererInterface, tile: GenericTile): void {
  // Link contents are wrappers, so each is first turned into the control to render. They follow
  // the tile's own contents in the same box, which is written even if both lists are empty.
  const links = tile.getLinkTileContents().map((entry) => entry.getLinkTileContentInstance());
  renderBox(rm, tile.getId('content'), 'kawMGTContent', [...tile.getTileContent(), ...links]);
}

function renderInfoContainer(rm: RendererInterface, tile: GenericTile): void {
  const { appShortcut, systemInfo } = tile._parts;
  // With neither value set, no empty container is left in the document. With one set, only that
  // value's box is written into it.
  if (!tile.getAppShortcut() && !tile.getSystemInfo()) {
    return;
  }
  rm.openStart('div', tile.getId('tInfo')).class('kawMGTTInfoContainer').openEnd();
  rm.openStart('div', tile.getId('tInfo-content')).class('kawMGTTInfo').openEnd();
  if (tile.getAppShortcut()) {
    renderBox(rm, tile.getId('appShortcutWrapper'), 'kawMGTAppShortcutText', [appShortcut]);
  }
  if (tile.getSystemInfo()) {
    // others know the element by this spelling
    renderBox(rm, tile.getId('sytemInfoWrapper'), 'kawMGTSystemInfoText', [systemInfo]);
  }
  rm.close('div').close('div');
}

/**
 * The three checks are independent, so one tile can get several of these groups. Action buttons
 * need both ActionMode and at least one button, and a disabled tile in action scope gets no scope
 * buttons.
 */
function renderButtons(rm: RendererInterface, tile: GenericTile): void {
  const buttons = tile.getActionButtons();
  if (tile.getMode() === 'ActionMode' && buttons.length > 0) {
    renderBox(rm, tile.getId('actionButtons'), 'kawMGTActionModeContainer', buttons);
  }
  if (tile._isNavigateActionEnabled()) {
    const id = tile.getId('navigateActionContainer');
    renderBox(rm, id, 'kawMGTNavigateActionContainer', [tile._parts.navigateAction]);
  }
  if (tile._isInActionScope() && tile.getState() !== 'Disabled') {
    rm.renderControl(tile._scopeButtons.more).renderControl(tile._scopeButtons.remove);
  }
}

/**
 * A loaded tile gets nothing from here. Any other state gets the overlay, but only Loading puts
 * the busy control into it, and only Failed adds a footer, which follows the overlay as a sibling.
 */
function renderStateOverlay(rm: RendererInterface, tile: GenericTile): void {
  const state = tile.getState();
  const tooltip = tile.getTooltip_AsString();
  const { busy, errorIcon, failedText } = tile._parts;
  if (state === 'Loaded') {
    return;
  }
  rm.openStart('div', tile.getId('overlay')).class('kawMGTOverlay');
  // The title has to be added between openStart and openEnd, while the tag can still take
  // attributes.
  if (tooltip) {
    rm.attr('title', tooltip);
  }
  rm.openEnd()
    .renderControl(state === 'Loading' ? busy : null)
    .close('div');

  if (state === 'Failed') {
    rm.openStart('div', tile.getId('failed-ftr')).class('kawMGenericTileFtrFld').openEnd();
    renderBox(rm, tile.getId('failed-icon'), 'kawMGenericTileFtrFldIcn', [errorIcon]);
    // In action scope or in the actions view the footer keeps its icon and drops the text.
    if (!tile._isInActionScope() && !tile._showsActionsView()) {
      renderBox(rm, tile.getId('failed-text'), 'kawMGenericTileFtrFldTxt', [failedText]);
    }
    rm.close('div');
  }
}

/**
 * Written in every state. The inline radius applies only to icon mode without a background image:
 * 1rem for OneByOne, 0.75rem for any other frame.
 */
function renderHoverOverlay(rm: RendererInterface, tile: GenericTile): void {
  const hasImage = !!tile.getBackgroundImage();
  rm.openStart('div', tile.getId('hover-overlay'));
  rm.class(hasImage ? 'kawMGTWithImageHoverOverlay' : 'kawMGTWithoutImageHoverOverlay');
  if (!hasImage && tile._isIconMode()) {
    rm.style('border-radius', tile.getFrameType() === 'OneByOne' ? '1rem' : '0.75rem');
  }
  rm.openEnd().close('div');
}

function renderBadge(
  rm: RendererInterface,
  tile: GenericTile,
  badge: GenericTileBadge | null | undefined,
): void {
  if (!badge) {
    return;
  }
  const [src, text] = [badge.getSrc(), badge.getText()];
  // Kept in a variable because the badge and the overlay inside it must have the same background
  // class.
  const background = `kawMGTBadgeBackgroundColor${badge.getBackgroundColor()}`;

  rm.openStart('div').class('kawMGTBadge').class(background);
  rm.class(`kawMGTBadgeColor${badge.getTextColor()}`);
  rm.class(`kawMGTBadgeBorderColor${badge.getBorderColor()}`);
  // Icon and text give TextPresent, an icon alone OnlyIcon, text alone OnlyText. A badge with
  // neither gets none of the three classes.
  if (src) {
    rm.class(text ? 'kawMGTBadgeTextPresent' : 'kawMGTBadgeOnlyIcon');
  } else if (text) {
    rm.class('kawMGTBadgeOnlyText');
  }
  rm.openEnd().renderControl(src ? tile._parts.badgeIcon : null);
  renderTextPart(rm, tile.getId('badgeText'), 'kawMGTBadgeText', text);
  // Until the tile is loaded, the badge carries an overlay of its own, as its last child.
  if (tile.getState() !== 'Loaded') {
    rm.openStart('div').class('kawMGTBadgeOverlay').class(background).openEnd().close('div');
  }
  rm.close('div');
}

/**
 * Wraps controls in one div, in the order given. The div is written for an empty array too, so its
 * id can still be found in the document. Callers pass null as the id where the element needs none.
 */
function renderBox(
  rm: RendererInterface,
  id: string | null,
  styleClass: string,
  controls: Control[],
): void {
  rm.openStart('div', id).class(styleClass).openEnd();
  for (const control of controls) {
    rm.renderControl(control);
  }
  rm.close('div');
}

export default GenericTileRenderer;
