/** What the header section of a manifest means: for the controls, and for the native app. */
import type { BaseHeader } from '../../../../f/cards/BaseHeader.ts';
import { Text } from '../../../../m/Text.ts';
import type { PropertyBindingInfo } from '../../../base/bindingRecords.ts';
import type { IconFormatter } from '../../formatters/IconFormatter.ts';
import TextFormatter from '../../formatters/TextFormatter.ts';
import type {
  HeaderIcon,
  HeaderSection,
  StaticConfiguration,
  StatusFormat,
} from '../../manifest.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import mapLeaves from '../../util/mapLeaves.ts';

/**
 * Carries a header section into controls, and back out as a static description. apply sets
 * properties and banner lines, and applyStatusFormat follows separately once there is a card.
 * describe leaves the header as it is and returns a copy of the section. Both directions use
 * formatSource, statusFormatOf and toBinding, so that the header and its description agree on the
 * icon and the status.
 */
const headerSection = {
  /** Sets what both kinds of header have, except for a status that is given as a format. */
  apply(header: BaseHeader, section: HeaderSection, iconFormatter?: IconFormatter): void {
    const { status, icon, banner } = section;
    applyManifestValues(header, {
      title: section.title,
      titleMaxLines: section.titleMaxLines,
      subtitle: section.subTitle,
      subtitleMaxLines: section.subTitleMaxLines,
      dataTimestamp: section.dataTimestamp,
      visible: section.visible,
      wrappingType: section.wrappingType,
    });
    // Only undefined means that there is no status: an empty text is still applied, together with
    // its visibility.
    if (status?.text !== undefined && !statusFormatOf(section)) {
      applyManifestValues(header, { statusText: status.text, statusVisible: status.visible });
    }
    if (icon) {
      applyIcon(header, icon, iconFormatter);
    }
    for (const { text, visible, diminished } of banner ?? []) {
      const line = applyManifestValues(new Text(), { text, visible });
      header.addBannerLine(
        line.toggleStyleClass('kawFCardHeaderBannerLineDiminished', !!diminished),
      );
    }
  },

  /** The format takes its text from the card. */
  applyStatusFormat(header: BaseHeader, section: HeaderSection): void {
    const format = statusFormatOf(section);
    if (format) {
      const statusVisible = section.status?.visible;
      applyManifestValues(header, { statusText: toBinding(format), statusVisible });
    }
  },

  /** A copy in which only bindings are left to resolve. */
  describe(
    header: BaseHeader,
    section: HeaderSection,
    iconFormatter?: IconFormatter,
  ): StaticConfiguration {
    // The status and the icon source are replaced in this copy, so the section that was passed in
    // keeps its format and its own source.
    const copy = mapLeaves(
      section,
      BindingHelper.reuse,
      BindingHelper.isBindingInfo,
    ) as HeaderSection;
    const format = statusFormatOf(copy);
    if (format) {
      copy.status = { ...copy.status, text: toBinding(format) };
    }
    if (copy.icon?.src) {
      const path = header.getBindingContext()?.getPath();
      // Unlike the status, which stays a binding, the source is resolved here against the header
      // and its binding path, so the copy gets the formatted value.
      const source = formatSource(copy.icon, iconFormatter);
      copy.icon.src = BindingResolver.resolveData(source, header, path, true);
    }
    return { ...copy };
  },
};

export default headerSection;

function applyIcon(header: BaseHeader, icon: HeaderIcon, iconFormatter?: IconFormatter): void {
  // An empty text counts as missing here: initials of '' with a text of 'AB' give 'AB'.
  const initials = icon.initials || icon.text;
  // Used only where the section sets no background colour. Being a formatter it follows bound
  // initials: 'AB' gives 'Accent6', and an empty value gives 'Transparent'.
  const colorFor = (text: unknown) => (text ? 'Accent6' : 'Transparent');

  applyManifestValues(header, {
    iconSrc: formatSource(icon, iconFormatter),
    iconDisplayShape: icon.shape,
    iconInitials: initials,
    iconAlt: icon.alt,
    iconBackgroundColor:
      icon.backgroundColor || BindingHelper.formattedProperty([initials], colorFor),
    iconVisible: icon.visible,
    iconFitType: icon.fitType,
  });
}

/**
 * Without a formatter, or where it answers null or undefined, the source is used as it came.
 */
function formatSource({ src }: HeaderIcon, iconFormatter?: IconFormatter): HeaderIcon['src'] {
  return BindingHelper.formattedProperty(
    [src],
    (value) => iconFormatter?.formatSrc(value) ?? value,
  );
}

function statusFormatOf({ status }: HeaderSection): StatusFormat | undefined {
  const text = status?.text;
  // A binding is an object as well, so the format member tells the two apart. The typeof check has
  // to come first, because "in" throws on a string.
  return text && typeof text === 'object' && 'format' in text ? text.format : undefined;
}

function toBinding({ translationKey, parts }: StatusFormat): PropertyBindingInfo | string {
  const pattern = BindingHelper.fromRecord({ model: 'i18n', path: translationKey });
  const values = (parts ?? []).map((part) =>
    typeof part === 'string' ? BindingHelper.fromRecord({ path: part }) : part,
  );
  // The first value is the translated pattern, the rest fill its places. For the parts 'count' and
  // 'total' with the values 3 and null, TextFormatter.text gets the list [3, '']: a missing value
  // leaves its place empty, and the others keep their positions.
  return BindingHelper.formattedProperty([pattern, ...values], (text, ...given) =>
    TextFormatter.text(
      text,
      given.map((value) => value ?? ''),
    ),
  );
}
