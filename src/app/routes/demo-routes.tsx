/*
 * Makes the demo pages reachable by URL without loading them at the start. Importing the module is
 * enough: it configures the mobile-ui library and runs the Route decorators, which tie each class
 * to its path. A handler passes the name of its page to demo, which leaves the loading to
 * latePage.
 */
import type { ReactElement } from "react";
import { getComponentErrorHandler } from "@/base-ui/base-component";
import { init } from "@/base-ui/mobile-ui/settings";
import { latePage } from "@/base-ui/pages/late-page";
import { LogUtils } from "@/common-base-module/log";
import { LanguageObserver } from "@/language/config";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { Route } from "@/url-dispatcher/url-router";

// Runs when this module is loaded, and so before a handler here can ask for a demo page.
init({ log: LogUtils, languageObserver: LanguageObserver, getComponentErrorHandler });

/**
 * Only a type, so it loads nothing at run time. It limits page names to the exports of demo-pages,
 * and a misspelt one fails to compile.
 */
type DemoPages = typeof import("@/base-ui/mobile-ui/demo/demo-pages");

/**
 * The import must stay inside the function; a static one would load all the demo pages along with
 * the routes.
 */
const demo = (page: keyof DemoPages): ReactElement =>
  latePage(() => import("@/base-ui/mobile-ui/demo/demo-pages"), page);

@Route({ path: URLProtocols.DEMO_ASSET_IMAGE })
export class AssetImageRoute {
  handleUrl(): ReactElement {
    return demo("AssetImagePage");
  }
}

@Route({ path: URLProtocols.DEMO_CONTENT_EMPTY })
export class KivContentEmptyRoute {
  handleUrl(): ReactElement {
    return demo("ContentEmptyPage");
  }
}

@Route({ path: URLProtocols.DEMO_QR_CODE })
export class KivQrCodeRoute {
  handleUrl(): ReactElement {
    return demo("QrCodePage");
  }
}

@Route({ path: URLProtocols.DEMO_ICONFONT })
export class KivIconfontRoute {
  handleUrl(): ReactElement {
    return demo("IconfontPage");
  }
}

@Route({ path: URLProtocols.DEMO_FLEX })
export class KivFlexRoute {
  handleUrl(): ReactElement {
    return demo("FlexPage");
  }
}

@Route({ path: URLProtocols.DEMO_GRID })
export class KivGridRoute {
  handleUrl(): ReactElement {
    return demo("GridPage");
  }
}

@Route({ path: URLProtocols.DEMO_DIVIDER })
export class KivDividerRoute {
  handleUrl(): ReactElement {
    return demo("DividerPage");
  }
}

@Route({ path: URLProtocols.DEMO_RADIO })
export class KivRadioRoute {
  handleUrl(): ReactElement {
    return demo("RadioPage");
  }
}

@Route({ path: URLProtocols.DEMO_COLLAPSE })
export class KivCollapseRoute {
  handleUrl(): ReactElement {
    return demo("CollapsePage");
  }
}

@Route({ path: URLProtocols.DEMO_BADGE })
export class KivBadgeRoute {
  handleUrl(): ReactElement {
    return demo("BadgePage");
  }
}

@Route({ path: URLProtocols.DEMO_STEPPER })
export class KivStepperRoute {
  handleUrl(): ReactElement {
    return demo("StepperPage");
  }
}
