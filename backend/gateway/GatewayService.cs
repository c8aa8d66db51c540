using System.Text.Json;

namespace Backend;

/// <summary>
/// A service behind the publisher's gateway, which takes requests of known apps only and names the reason of a refusal in two headers.
/// </summary>
public abstract class GatewayService(BackendState world) : Service(world)
{
    private const int LongestMessage = 200;

    protected override JsonSerializerOptions Form => JsonForms.SnakeCase;

    public override Response Refuse(ServiceException refusal) => new(refusal.Status, [])
    {
        Headers = { ["ERROR-CATEGORY"] = refusal.Category, ["Error-Message"] = ToHeader(refusal.Message) },
    };

    public override string? OwnerOf(Request request)
    {
        try
        {
            return SessionOf(request).Owner;
        }
        catch (ServiceException)
        {
            return null;
        }
    }

    /// <summary>The session in whose name the request comes; without a valid one it is refused.</summary>
    protected Session SessionOf(Request request)
    {
        var token = request.Header("Authorization");
        return World.Sessions.Find(token?.StartsWith("token ", StringComparison.Ordinal) == true ? token["token ".Length..] : token);
    }

    /// <summary>Adds an operation of one app, which is named in its path as "{app}" and must be the one that asks.</summary>
    protected void OnApp(string method, string path, Func<ServiceRequest, Response> work) => On(method, path, call =>
        call["app"] == call.Request.Header("app-id")
            ? work(call)
            : throw new ServiceException(403, "zav.auth.appnotfound", 10006, $"The app '{call["app"]}' is another one."));

    /// <summary>The player named in the path as "{id}": the one who is signed in, or anyone when the app itself asks.</summary>
    protected string PlayerOf(ServiceRequest call)
    {
        var player = $"{call.Number("id")}";
        return IsFromApp(call.Request) || player == SessionOf(call.Request).Owner
            ? player
            : throw new ServiceException(403, "zav.auth.userunknown", 10006, $"'{player}' is not the player of this session.");
    }

    /// <summary>Whether the app itself asks, in nobody's name. Anybody can say so, so it counts only where no stranger can ask.</summary>
    protected bool IsFromApp(Request request) => World.HasControls && request.Header("auth-type") == "app";

    protected override void Admit(Request request)
    {
        if (!World.Knows(request.Header("app-id")))
        {
            throw new ServiceException(403, "zav.auth.appnotfound", 10006, $"The app '{request.Header("app-id")}' is unknown.");
        }
    }

    /// <summary>A message may quote the request, and a header holds neither all letters nor any length.</summary>
    private static string ToHeader(string message) =>
        string.Concat(message.Take(LongestMessage).Select(static letter => char.IsBetween(letter, ' ', '~') ? letter : ' '));
}
