export class UrlUtils {
  /** everything before the first "?" */
  static getUrlPath(url: string): string {
    const start = url.indexOf("?");
    return start < 0 ? url : url.slice(0, start);
  }

  /**
   * The query's parameters in the order of the URL. Escapes are kept, because the web-view route puts a carried address
   * together again from these pairs.
   */
  static getUrlParams(url: string): Map<string, string> {
    const params = new Map<string, string>();
    const start = url.indexOf("?");
    if (start < 0) return params;
    for (const pair of url.slice(start + 1).split("&")) {
      if (!pair) continue;
      const end = pair.indexOf("=");
      if (end < 0) params.set(pair, "");
      else params.set(pair.slice(0, end), pair.slice(end + 1));
    }
    return params;
  }

  /** A parameter of a URL, unescaped. If it is damaged it is ignored, so that the page still opens. */
  static textOf(url: string, name: string): string | undefined {
    const text = UrlUtils.getUrlParams(url).get(name);
    try {
      return text && decodeURIComponent(text);
    } catch {
      return undefined;
    }
  }

  /** Whether a link leads to this address for the record that has one of these ids. */
  static names(url: string, address: string, ids: readonly (string | undefined)[]): boolean {
    const isMeant = ([name, id]: [string, string]) => /id$/i.test(name) && !!id && ids.includes(id);
    return UrlUtils.getUrlPath(url).toLowerCase() === address && [...UrlUtils.getUrlParams(url)].some(isMeant);
  }

  /** the first web address in a text, such as a log line */
  static httpString(text: string): string | undefined {
    return /https?:\/\/[^\s,"']+/.exec(text)?.[0];
  }

  /** the address of the stored picture without the parameters that make the storage shrink it */
  static tripOSSCompressParams(url: string): string {
    const start = url.indexOf("?");
    if (start < 0) return url;
    const kept = url
      .slice(start + 1)
      .split("&")
      .filter((pair) => pair && !pair.startsWith("x-oss-process="));
    return kept.length ? `${url.slice(0, start)}?${kept.join("&")}` : url.slice(0, start);
  }
}
