/*
 * Offers the members of the base header's renderer unchanged, in an object of its own.
 */
import BaseHeaderRenderer from './BaseHeaderRenderer.ts';

const HeaderRenderer = { ...BaseHeaderRenderer };

export default HeaderRenderer;
