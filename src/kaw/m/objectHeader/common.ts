/** What both layouts of an object header write in the same way. */
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import defaultLinkTypes from '../../ui/util/defaultLinkTypes.ts';
import type { ObjectHeader } from '../ObjectHeader.ts';

/** The start of a layout's style classes. */
type Prefix = 'kawMOH' | 'kawMOHR';

const common = {
  // The level's name in lower case is the tag, so 'H3' becomes 'h3'. 'Auto' is no tag and stands
  // for 'h1'.
  getHeadingTag(header: ObjectHeader): string {
    const level = header.getTitleLevel();
    return level === 'Auto' ? 'h1' : level.toLowerCase();
  },

  /** Into the open start tag. */
  writeBackground(rm: RendererInterface, header: ObjectHeader, prefix: Prefix): void {
    const background = header._getBackground();
    // With the prefix 'kawMOHR', a 'Transparent' background gives 'kawMOHRBgTransparent' alone.
    // Any other value adds 'kawContrastPlus' to its own class.
    rm.class(background === 'Transparent' ? '' : 'kawContrastPlus').class(
      `${prefix}Bg${background}`,
    );
  },

  /** Into the open start tag of an active title. */
  writeLink(rm: RendererInterface, header: ObjectHeader): void {
    const href = header._getTitleHref();
    // A target counts only together with an address: without href this takes over the empty href,
    // and the loop below skips both.
    const target = href && header.getTitleTarget();
    const rel = defaultLinkTypes('', target);
    for (const [name, value] of Object.entries({
      href,
      target,
      rel,
      role: 'link',
      tabindex: '0',
    })) {
      // Empty values leave no attribute behind. A title that is active without an address still
      // gets its role and a place in the tab order.
      if (value) {
        rm.attr(name, value);
      }
    }
  },

  renderArrow(rm: RendererInterface, header: ObjectHeader, prefix: Prefix): void {
    // The responsive title calls this without asking first, so the check for the selector belongs
    // here.
    if (header.getShowTitleSelector()) {
      rm.openStart('span').class(`${prefix}TitleArrow`).openEnd();
      rm.renderControl(header._parts.titleArrow).close('span');
    }
  },

  renderIntro(rm: RendererInterface, header: ObjectHeader, prefix: Prefix): void {
    if (header.getIntro()) {
      rm.openStart('div')
        .class(`${prefix}Intro`)
        .class(header.getIntroActive() ? `${prefix}IntroActive` : '');
      rm.openEnd().renderControl(header._parts.intro).close('div');
    }
  },

  // The caller can add one class of its own, with which the responsive title marks the icon on an
  // upright phone.
  renderIcon(rm: RendererInterface, header: ObjectHeader, prefix: Prefix, extraClass = ''): void {
    if (header._hasIcon()) {
      rm.openStart('div', header.getId('titleIcon'));
      rm.class(`${prefix}Icon`).class(`${prefix}Icon${header.getImageShape()}`).class(extraClass);
      rm.class(header.getIconActive() ? 'kawMPointer' : '').openEnd();
      rm.renderControl(header._parts.image).close('div');
    }
  },

  renderAdditionalNumbers(rm: RendererInterface, header: ObjectHeader): void {
    const numbers = header.getAdditionalNumbers();
    // A single additional number gets a separator before it and a class of its own. Two or more
    // are written without either.
    const isSingle = numbers.length === 1;
    if (isSingle) {
      rm.openStart('div').class('additionalOHNumberSeparatorDiv').openEnd().close('div');
    }
    for (const [index, number] of numbers.entries()) {
      // The id follows the position, starting with 'additionalNumber0', and not the control that
      // is shown there.
      rm.openStart('div', header.getId(`additionalNumber${index}`));
      rm.class('kawMOHNumberDiv')
        .class('additionalOHNumberDiv')
        .class(isSingle ? 'kawMOHOnlyANumber' : '');
      rm.openEnd().renderControl(number).close('div');
    }
  },
};

export default common;
