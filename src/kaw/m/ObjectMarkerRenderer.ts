/*
 * Writes an outer span with the classes and, for a marker with a type, an inner span that carries
 * the role, the name and the focus. Whether text is visible decides how the marker gets its name,
 * and listeners for press decide whether it is a control or just a sign.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ObjectMarker } from './ObjectMarker.ts';
import nameBesideLabels from './shared/nameBesideLabels.ts';

const ObjectMarkerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, marker: ObjectMarker): void {
    const isSmall = marker.getType() === 'Flagged' || marker.getType() === 'Favorite';
    // The larger area needs all three: one of the two small types, a listener for press and the
    // Overlay mode.
    const hasLargeArea =
      isSmall && marker.hasListeners('press') && marker.getReactiveAreaMode() === 'Overlay';

    rm.openStart('span', marker).class('kawMObjectMarker');
    rm.class(marker._isIconVisible() ? 'kawMObjectMarkerIcon' : '');
    rm.class(marker._isTextVisible() ? 'kawMObjectMarkerText' : '');
    rm.class(hasLargeArea ? 'kawMLnkLargeReactiveArea' : '').openEnd();
    if (marker.getType()) {
      renderInner(rm, marker);
    }
    rm.close('span');
  },
};

/** Without a text to see, the text is the name and the tooltip of the icon. */
function renderInner(rm: RendererInterface, marker: ObjectMarker): void {
  const isPressable = marker.hasListeners('press');
  const text = marker._getMarkerText();
  const labelledby = nameBesideLabels(marker, marker.getId('inner'));

  rm.openStart('span', marker.getId('inner'));
  if (isPressable) {
    rm.class('kawMLnk').attr('tabindex', 0);
  }
  if (marker._isTextVisible()) {
    rm.accessibilityState(marker, { role: isPressable ? 'link' : null, labelledby });
  } else {
    // A tooltip of the marker replaces the text in the title attribute only; the label below stays
    // the marker's text.
    rm.attr('title', marker.getTooltip_AsString() || text);
    rm.accessibilityState(marker, {
      role: isPressable ? 'button' : 'img',
      label: text,
      labelledby,
    });
  }
  rm.openEnd();

  if (marker._isIconVisible()) {
    rm.renderControl(marker._getIcon());
  }
  if (marker._isTextVisible()) {
    rm.text(text);
  }
  rm.close('span');
}

export default ObjectMarkerRenderer;
