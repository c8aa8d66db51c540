namespace Backend;

/// <summary>Lists all services with their hosts and paths. Subdomains and subpaths are included.</summary>
/// <remarks>If several routes match a URL, <see cref="Route.Find"/> chooses the most specific one.</remarks>
internal static class Routes
{
    public static Route[] Create(BackendState state) =>
    [
        // The publisher's gateway. Its environments are subdomains of this host, and share the same services.
        new("quenza.example", "", new ProbeService(state)),
        new("quenza.example", "/session", new SessionService(state)),
        new("quenza.example", "/messaging", new MessagingService(state)),
        new("quenza.example", "/compliance", new PinService(state)),
        new("quenza.example", "/optimize", new ExperimentService(state)),
        new("quenza.example", "/qids", new PlayerMapService(state)),
        new("quenza.example", "/location", new LocationService(state)),
        new("quenza.example", "/iap/v3", new CardPaymentService(state)),
        .. CreateForPaths(new TrackingService(state), "/track", "/diverurizodazuv", "/diverurizodazuv-staging"),
        .. CreateForPaths(new AdService(state), "/adEngine", "/adEngine-staging"),
        .. CreateForPaths(new IdentityService(state), "/qis", "/qis-staging", "/qis-staging-2", "/qis-staging-3"),

        // The studio. Each service has its own host name, with further environments as subdomains.
        new("lookup.vrelworks.example", "/get", new LookupService(state)),
        new("moderation.vrelworks.example", "", new ModerationService(state)),
        new("instruments.vrelworks.example", "", new InstrumentsService(state)),
        new("time.vrelworks.example", "", new InstrumentsService(state)),
        new("crm.vrelworks.example", "", new CrmService(state)),
        new("crm.vrelworks.example", "/v1", new CrmService(state)),
        new("logins.vrelworks.example", "", new LoginLinksService(state)),
        new("proxy.vrelworks.example", "", new ProxyService(state)),
        new("store.vrelworks.example", "", new WebStoreService(state)),
        new("transfers.vrelworks.example", "", new TransferService(state)),
        new("events.vrelworks.example", "", new CollectorService(state)),
        new("compliance.vrelworks.example", "", new PolicyService(state)),
        new("compliance.vrelworks.example", "/v2", new PolicyService(state)),

        // Simulated third parties: web pages, app stores, social networks and e-mail.
        new("www.quenza.example", "", new PageService(state)),
        new("www.hfour.example", "", new PageService(state)),
        new("apps.vrelworks.example", "", new RatingService(state)),
        new("play.vrelworks.example", "", new RatingService(state)),
        new("accounts.quenza.example", "", new AccountPageService(state)),
        new("captcha.quenza.example", "", new CaptchaService(state)),
        new("people.example", "", new PeopleService(state)),
        new("graph.people.example", "", new GraphService(state)),
        new("letters.example", "", new MailboxService(state)),

        // Controls for developers.
        new("world.example", "", new ControlService(state)),
    ];

    private static IEnumerable<Route> CreateForPaths(Service service, params string[] paths) =>
        paths.Select(path => new Route("quenza.example", path, service));
}
