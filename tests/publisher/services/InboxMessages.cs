namespace Publisher.Tests.Services;

internal static class InboxMessages
{
    /// <summary>A message to players, as the service sends it to the game.</summary>
    public const string Message =
        """{"messageId":3,"creationTime":1700000000.5,"meta":{"channel":"iam","sendkey":"s","template":{"subject":"Harvest!","contents":"All is ripe.","endtime":"2024-01-01T00:00:00Z","cooldown":"24","max_view_count":3,"platform":{"all":{}}}}}""";
}
