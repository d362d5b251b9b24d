/*
 * Turns the icon section of a card into settings for an avatar. The source passes through the icon
 * formatter of the content, while shape, size and fit are handed on unchanged.
 */
import type { Avatar } from '../../../../m/Avatar.ts';
import type { Settings } from '../../../base/declared.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import type { BaseContent } from '../BaseContent.ts';
import type { IconSection } from './sections.ts';

/** The settings of the avatar that shows an icon section. Only initials get a background by default. */
function iconSettings(icon: IconSection, content: BaseContent) {
  // An empty `initials` gives way to `text` as well, since `||` skips an empty string.
  const initials = icon.initials || icon.text;
  // Without a formatter, the source is used as written.
  const formatSrc = (src: string) => content.getIconFormatter()?.formatSrc(src) ?? src;
  return {
    src: BindingHelper.formattedProperty(icon.src, formatSrc),
    tooltip: icon.alt,
    displayShape: icon.shape,
    displaySize: icon.size,
    imageFitType: icon.fitType,
    initials,
    backgroundColor: icon.backgroundColor || (initials ? undefined : 'Transparent'),
    visible: icon.visible,
  } satisfies Settings<Avatar>;
}

export default iconSettings;
