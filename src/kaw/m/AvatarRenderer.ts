/*
 * Writes an avatar as a span that holds an icon, the initials or an image, and after it the badge
 * if there is one. The avatar decides which; the renderer asks once and uses the answer for both
 * the class and the content, so they match. The helpers writeLook and writeRole add to the root
 * tag while it is still open, so they must run before its openEnd.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Avatar } from './Avatar.ts';
import toCssUrl from './imageUtils/toCssUrl.ts';
import nameBesideLabels from './shared/nameBesideLabels.ts';
import writeTooltip from './shared/writeTooltip.ts';

const AvatarRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, avatar: Avatar): void {
    const type = avatar._getActualDisplayType();
    const badge = avatar._getBadge();

    rm.openStart('span', avatar).class('kawFAvatar').class(`kawFAvatar${type}`);
    writeLook(rm, avatar);
    writeRole(rm, avatar);
    writeTooltip(rm, avatar);
    rm.openEnd();

    if (type === 'Icon') {
      rm.renderControl(avatar._getIcon());
    } else if (type === 'Initials') {
      // The avatar finds this holder by its class, as a direct child of the root, to measure the
      // initials. Renaming or nesting it would end the fallback to the icon.
      rm.openStart('span').class('kawFAvatarInitialsHolder').openEnd();
      rm.text(avatar.getInitials() ?? '').close('span');
    } else {
      rm.openStart('span')
        .class('kawFAvatarImageHolder')
        .class(`kawFAvatarImage${avatar.getImageFitType()}`);
      // The picture is a background of an empty span, so its description has to come from the
      // label on the root.
      rm.style('background-image', toCssUrl(avatar.getSrc() ?? ''))
        .openEnd()
        .close('span');
    }
    if (badge) {
      rm.openStart('span')
        .class('kawFAvatarBadgeIcon')
        .openEnd()
        .renderControl(badge)
        .close('span');
    }
    rm.close('span');
  },
};

function writeLook(rm: RendererInterface, avatar: Avatar): void {
  rm.class(`kawFAvatar${avatar.getDisplaySize()}`).class(`kawFAvatar${avatar.getDisplayShape()}`);
  rm.class(`kawFAvatarColor${avatar._getActualBackgroundColor()}`);
  // The named sizes rely on their class alone; inline sizes are written for Custom only, with one
  // value for width and height.
  if (avatar.getDisplaySize() === 'Custom') {
    rm.style('width', avatar.getCustomDisplaySize()).style('height', avatar.getCustomDisplaySize());
    rm.style('font-size', avatar.getCustomFontSize());
  }
}

function writeRole(rm: RendererInterface, avatar: Avatar): void {
  const isButton = avatar.hasListeners('press');
  if (isButton) {
    // Without a press listener the avatar stays out of the tab order.
    rm.class('kawMPointer').attr('tabindex', 0);
  }
  rm.accessibilityState(avatar, {
    role: isButton ? 'button' : 'img',
    label: avatar._getDescription(),
    labelledby: nameBesideLabels(avatar),
  });
}

export default AvatarRenderer;
