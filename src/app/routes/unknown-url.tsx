import { MissingPage } from "@/base-ui/pages/missing-page";
import { notFoundText, URLRouter } from "@/url-dispatcher/url-router";

// a link may be meant for a later version
URLRouter.notFound = (action) => <MissingPage text={notFoundText(action)} />;
