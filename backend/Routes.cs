namespace Backend;

/// <summary>
/// Who answers where. A row takes its host with all hosts below it, and its path with all paths below it; where several rows fit, the one
/// with the longest path and then the longest host answers.
/// </summary>
internal static class Routes
{
    public static Route[] Of(World world) =>
    [
        // The publisher's gateway: one name for each environment, all the same here.
        new("quenza.example", "", new ProbeService(world)),
        new("quenza.example", "/session", new SessionService(world)),

        // The studio: each service has a name of its own, with its other environments below it.
        new("lookup.vrelworks.example", "/get", new LookupService(world)),

        // For developers.
        new("world.example", "", new ControlService(world)),
    ];
}
