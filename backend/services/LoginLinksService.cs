namespace Backend;

/// <summary>Which logins elsewhere belong to a player whom the studio knows by an id of its own.</summary>
internal sealed class LoginLinksService : StudioService
{
    private readonly Records<Link> _links;

    public LoginLinksService(World world)
        : base(world)
    {
        _links = world.Records<Link>("login links");
        On("POST", "get-user-authentications", List);
        On("POST", "save-user-authentication", Save);
    }

    private Answer List(Call call)
    {
        var wish = Read(call);
        return Done(wish, _links.Of(wish.UserId).Select(static link => new { type = link.Type, id = link.Id }));
    }

    private Answer Save(Call call)
    {
        var wish = Read(call);
        if (string.IsNullOrEmpty(wish.AuthType) || string.IsNullOrEmpty(wish.AuthId))
        {
            throw Refusal.Malformed("A login has a type and an id.");
        }

        _links.Set($"{wish.UserId}/{wish.AuthType}", new Link(wish.AuthType, wish.AuthId), wish.UserId);
        return Done(wish);
    }

    private Wish Read(Call call)
    {
        var wish = call.Read<Wish>();
        Check(wish.Header, World.Secret("logins-secret"), $"{wish.RequestTimestamp}", wish.AppId, wish.AppVersion, wish.UserId, wish.Platform, wish.SdkVersion);
        return wish;
    }

    /// <summary>The answer is signed for its very request.</summary>
    private Answer Done(Wish wish, object? authentications = null) => Answer.Json(new
    {
        status = "ok",
        responseTimestamp = Timestamp,
        header = Sign(World.Secret("logins-secret"), $"{wish.RequestTimestamp}"),
        authentications,
    });

    private sealed record Wish(
        long RequestTimestamp,
        string AppId,
        string AppVersion,
        string UserId,
        string Platform,
        string SdkVersion,
        string? Header = null,
        string? AuthType = null,
        string? AuthId = null);

    private sealed record Link(string Type, string Id);
}
