import type { Element } from '../../core/Element.ts';

/** Lets controls name the steps that the interaction trace reports for their events. */

const SETTINGS_KEY = 'kaw-ui-custom-settings';

const FESRHelper = {
  /** The part of an element's custom settings that holds its step names. */
  FESR_NAMESPACE: 'urn:kaw:ui:fesr',

  /** The event id is for example "press" or "afterClose". */
  setSemanticStepname(element: Element, eventId: string, stepName: string): void {
    const settings = element.data(SETTINGS_KEY) ?? {};

    settings[FESRHelper.FESR_NAMESPACE] ??= {};
    settings[FESRHelper.FESR_NAMESPACE][eventId] = stepName;
    element.data(SETTINGS_KEY, settings);
  },

  getSemanticStepname(element: Element | null | undefined, eventId: string): string | undefined {
    return element?.data(SETTINGS_KEY)?.[FESRHelper.FESR_NAMESPACE]?.[eventId];
  },
};

export default FESRHelper;
