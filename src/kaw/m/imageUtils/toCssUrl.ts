import encodeCSS from '../../base/security/encodeCSS.ts';

/** The URL as a value of CSS. Nothing in it can end the value. */
function toCssUrl(url: string): string {
  return `url("${url.replace(/["\\\n\r\f]/g, encodeCSS)}")`;
}

export default toCssUrl;
