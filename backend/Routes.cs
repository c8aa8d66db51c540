namespace Backend;

/// <summary>
/// Who answers where. A row takes its host with all hosts below it, and its path with all paths below it; where several rows fit, the one
/// with the longest path and then the longest host answers.
/// </summary>
internal static class Routes
{
    public static Route[] Of(BackendState world) =>
    [
        // The publisher's gateway: one name for each environment, all the same here.
        new("quenza.example", "", new ProbeService(world)),
        new("quenza.example", "/session", new SessionService(world)),
        new("quenza.example", "/messaging", new MessagingService(world)),
        new("quenza.example", "/compliance", new PinService(world)),
        new("quenza.example", "/optimize", new ExperimentService(world)),
        new("quenza.example", "/qids", new PlayerMapService(world)),
        new("quenza.example", "/location", new LocationService(world)),
        new("quenza.example", "/iap/v3", new CardPaymentService(world)),
        .. Same(new TrackingService(world), "/track", "/diverurizodazuv", "/diverurizodazuv-staging"),
        .. Same(new AdService(world), "/adEngine", "/adEngine-staging"),
        .. Same(new IdentityService(world), "/qis", "/qis-staging", "/qis-staging-2", "/qis-staging-3"),

        // The studio: each service has a name of its own, with its other environments below it.
        new("lookup.vrelworks.example", "/get", new LookupService(world)),
        new("moderation.vrelworks.example", "", new ModerationService(world)),
        new("instruments.vrelworks.example", "", new InstrumentsService(world)),
        new("time.vrelworks.example", "", new InstrumentsService(world)),
        new("crm.vrelworks.example", "", new CrmService(world)),
        new("crm.vrelworks.example", "/v1", new CrmService(world)),
        new("logins.vrelworks.example", "", new LoginLinksService(world)),
        new("proxy.vrelworks.example", "", new ProxyService(world)),
        new("store.vrelworks.example", "", new WebStoreService(world)),
        new("transfers.vrelworks.example", "", new TransferService(world)),
        new("events.vrelworks.example", "", new CollectorService(world)),
        new("compliance.vrelworks.example", "", new PolicyService(world)),
        new("compliance.vrelworks.example", "/v2", new PolicyService(world)),

        // What players meet outside: pages of the publisher and of the game, social networks, their letters.
        new("www.quenza.example", "", new PageService(world)),
        new("www.hfour.example", "", new PageService(world)),
        new("apps.vrelworks.example", "", new RatingService(world)),
        new("play.vrelworks.example", "", new RatingService(world)),
        new("accounts.quenza.example", "", new AccountPages(world)),
        new("captcha.quenza.example", "", new CaptchaService(world)),
        new("people.example", "", new PeopleService(world)),
        new("graph.people.example", "", new GraphService(world)),
        new("letters.example", "", new MailboxService(world)),

        // For developers.
        new("world.example", "", new ControlService(world)),
    ];

    private static IEnumerable<Route> Same(Service service, params string[] paths) =>
        paths.Select(path => new Route("quenza.example", path, service));
}
