/*
 * Copies the mobile button's renderer into an object of its own.
 */
import MobileButtonRenderer from '../../m/ButtonRenderer.ts';

const ButtonRenderer = { ...MobileButtonRenderer };

export default ButtonRenderer;
