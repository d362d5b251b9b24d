import Log from '../../base/Log.ts';

export interface CacheBusting {
  /** Absolute, or relative to the document. */
  sUrl: string;
  sParamName?: string;
  sParamValue: string;
}

const COMPONENT = 'kaw.m.imageUtils.getCacheBustedUrl';

/** These hold or name the image itself: a query would become part of it. */
const OWN_CONTENT = /^\s*(data|blob):/i;

/** The absolute URL with a query parameter set, so that a changed image is fetched again. */
function getCacheBustedUrl({ sUrl, sParamName, sParamValue }: CacheBusting): string {
  if (!sUrl || !sParamName || OWN_CONTENT.test(sUrl)) {
    return sUrl;
  }
  try {
    const url = new URL(sUrl, document.baseURI);
    url.searchParams.set(sParamName, sParamValue);
    return url.toString();
  } catch (error) {
    Log.error(`The URL '${sUrl}' is invalid.`, error, COMPONENT);
    Log.info(`The URL '${sUrl}' will not be cache-busted.`, null, COMPONENT);
    return sUrl;
  }
}

export default getCacheBustedUrl;
