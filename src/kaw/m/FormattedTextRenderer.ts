/*
 * Writes the root of a formatted text, then its controls, then the markup with a template element
 * for each "%%" mark. After rendering, FormattedText moves the controls from the front to these
 * templates.
 */
import encodeXML from '../base/security/encodeXML.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { FormattedText } from './FormattedText.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

const FormattedTextRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, text: FormattedText): void {
    const alignment = text.getTextAlign();

    rm.openStart('div', text).class('kawMFT');
    rm.class(text.getWidth() ? 'kawMFTOverflowWidth' : '');
    rm.class(text.getHeight() ? 'kawMFTOverflowHeight' : '');
    writeDirection(rm, text.getTextDirection());
    rm.style('text-align', alignment === 'Initial' ? '' : alignment.toLowerCase());
    writeTooltip(rm, text);
    rm.style('width', text.getWidth()).style('height', text.getHeight()).openEnd();

    for (const control of text.getControls()) {
      rm.renderControl(control);
    }
    // Number drops leading zeros, so "%%01" and "%%1" both get the suffix "$1", which
    // onAfterRendering looks up. A number without a control leaves its template in place, which
    // displays nothing.
    const toPlaceholder = (_mark: string, index: string) =>
      `<template id="${encodeXML(text.getId(`$${Number(index)}`))}"></template>`;
    rm.unsafeHtml(text._getDisplayHtml().replace(/%%(\d+)/g, toPlaceholder));
    rm.close('div');
  },
};

export default FormattedTextRenderer;
