using System.Text.Json;

namespace Backend;

/// <summary>A service behind the publisher's gateway. It accepts only requests of known apps, and describes errors in two headers.</summary>
public abstract class GatewayService(World world) : Service(world)
{
    private const int LongestMessage = 200;

    protected override JsonSerializerOptions Form => JsonForms.SnakeCase;

    public override Answer Refuse(Refusal refusal) => new(refusal.Status, [])
    {
        Headers = { ["ERROR-CATEGORY"] = refusal.Category, ["Error-Message"] = ToHeader(refusal.Message) },
    };

    public override string? OwnerOf(Request request)
    {
        try
        {
            return SessionOf(request).Owner;
        }
        catch (Refusal)
        {
            return null;
        }
    }

    /// <summary>Returns the session of a request. Throws a <see cref="Refusal"/> if there is no valid session.</summary>
    protected Session SessionOf(Request request)
    {
        var token = request.Header("Authorization");
        return World.Sessions.Find(token?.StartsWith("token ", StringComparison.Ordinal) == true ? token["token ".Length..] : token);
    }

    /// <summary>Adds an operation whose path contains the ID of an app as "{app}". It must be the ID of the app that sends the request.</summary>
    protected void OnApp(string method, string path, Func<Call, Answer> work) => On(method, path, call =>
        call["app"] == call.Request.Header("app-id")
            ? work(call)
            : throw new Refusal(403, "zav.auth.appnotfound", 10006, $"The app '{call["app"]}' is another one."));

    /// <summary>
    /// Returns the player in the path, named "{id}". Players may only access their own data, but requests of the app itself may access all players.
    /// </summary>
    protected string PlayerOf(Call call)
    {
        var player = $"{call.Number("id")}";
        return IsFromApp(call.Request) || player == SessionOf(call.Request).Owner
            ? player
            : throw new Refusal(403, "zav.auth.userunknown", 10006, $"'{player}' is not the player of this session.");
    }

    /// <summary>
    /// Returns whether a request comes from the app itself and not from a player. Anyone can claim this, so it requires <see
    /// cref="WorldSettings.HasControls"/>.
    /// </summary>
    protected bool IsFromApp(Request request) => World.HasControls && request.Header("auth-type") == "app";

    protected override void Admit(Request request)
    {
        if (!World.Knows(request.Header("app-id")))
        {
            throw new Refusal(403, "zav.auth.appnotfound", 10006, $"The app '{request.Header("app-id")}' is unknown.");
        }
    }

    /// <summary>Makes a message safe for a header: it may quote the request, but headers allow only some characters and a limited length.</summary>
    private static string ToHeader(string message) =>
        string.Concat(message.Take(LongestMessage).Select(static letter => char.IsBetween(letter, ' ', '~') ? letter : ' '));
}
