/*
 * Takes over the members of the button's renderer and sets the version to 2.
 */
import ButtonRenderer from '../../../m/ButtonRenderer.ts';

const ProcessFlowConnectionLabelRenderer = { ...ButtonRenderer, apiVersion: 2 };

export default ProcessFlowConnectionLabelRenderer;
