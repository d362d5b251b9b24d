import LangManager from '../lang/LangManager.ts';

const TitleUtil = {
  /** The title that a chart shows: the standard one only when none is set. An empty one stays empty. */
  getTextShow(text: string | null | undefined): string {
    return text ?? LangManager.get('IDS_DEFAULTCHARTTITLE');
  },
};

export default TitleUtil;
