import type { Font } from '../TextSizes.ts';

const namedSizes: Record<string, number> = {
  'xx-small': 9,
  'x-small': 10,
  small: 13,
  medium: 16,
  large: 18,
  'x-large': 24,
  'xx-large': 32,
};

const pixels: Record<string, number> = { px: 1, pt: 4 / 3, pc: 16, in: 96, cm: 96 / 2.54, rem: 16 };

/** The value that an element or its nearest ancestor has for an inherited property. */
export function inheritedValue(element: Element, name: string): string | undefined {
  return findOwner(element, name)?.value;
}

/** The same, where an attribute says it and no style nearer to the element. */
export function attributeValue(element: Element, name: string): string | undefined {
  const owner = findOwner(element, name);
  return owner?.isAttribute ? owner.value : undefined;
}

export function fontOf(element: Element): Font {
  return { size: fontSizeOf(element), weight: inheritedValue(element, 'font-weight') ?? 'normal' };
}

function fontSizeOf(element: Element | null): number {
  const owner = element && findOwner(element, 'font-size');
  return owner ? toPixels(owner.value, () => fontSizeOf(owner.element.parentElement)) : 16;
}

/** Reads a font size; a number alone stands for pixels. */
export function toPixels(size: string, inherited = () => 16): number {
  const [, number, unit] = /^([\d.]+)\s*([a-z]*|%)$/.exec(size.trim().toLowerCase()) ?? [];

  switch (unit) {
    case undefined:
      return namedSizes[size] ?? 16;
    case 'em':
      return Number(number) * inherited();
    case '%':
      return (Number(number) / 100) * inherited();
    default:
      return Number(number) * (pixels[unit] ?? 1);
  }
}

interface Owner {
  element: Element;
  value: string;
  isAttribute: boolean;
}

/** Styles of an element win over its attributes, which SVG knows as well. */
function findOwner(element: Element, name: string): Owner | null {
  for (let node: Element | null = element; node; node = node.parentElement) {
    const style = node.hasAttribute('style') && (node as HTMLElement).style.getPropertyValue(name);
    const value = style || node.getAttribute(name);
    if (value && value !== 'inherit') {
      return { element: node, value, isAttribute: !style };
    }
  }
  return null;
}
