import encodeCSS from '../../base/security/encodeCSS.ts';
import pictures from '../../ui/dom/pictures.ts';

/** The URL as a value of CSS. Nothing in it can end the value. */
function toCssUrl(url: string): string {
  return pictures.areSeen ? `url("${url.replace(/["\\\n\r\f]/g, encodeCSS)}")` : 'none';
}

export default toCssUrl;
