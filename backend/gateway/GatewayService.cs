using System.Text.Json;

namespace Backend;

/// <summary>Base class of the services behind the publisher's gateway. By default, they only accept requests from known apps.</summary>
/// <remarks>Errors are described in the headers "ERROR-CATEGORY" and "Error-Message".</remarks>
public abstract class GatewayService(BackendState state) : Service(state)
{
    private const int MaximumMessageLength = 200;

    protected override JsonSerializerOptions JsonOptions => SerializerOptions.SnakeCase;

    public override Response CreateErrorResponse(ServiceException exception) => new(exception.Status, [])
    {
        Headers = { ["ERROR-CATEGORY"] = exception.Category, ["Error-Message"] = ToHeaderValue(exception.Message) },
    };

    public override string? FindPlayerId(Request request)
    {
        try
        {
            return GetSession(request).Owner;
        }
        catch (ServiceException)
        {
            // The request has no valid session.
            return null;
        }
    }

    /// <summary>Throws a <see cref="ServiceException"/> if the request has no valid session.</summary>
    protected void RequireSession(Request request) => GetSession(request);

    /// <summary>
    /// Throws a <see cref="ServiceException"/> if the request has no valid session and was not sent by the app itself.
    /// </summary>
    protected void RequireSessionOrApp(Request request)
    {
        if (!IsFromApp(request))
        {
            RequireSession(request);
        }
    }

    /// <summary>Returns the session of a request. Throws a <see cref="ServiceException"/> if there is no valid session.</summary>
    protected Session GetSession(Request request)
    {
        const string Prefix = "token ";
        var token = request.GetHeader("Authorization");

        // Some clients send the token without this prefix.
        if (token?.StartsWith(Prefix, StringComparison.Ordinal) == true)
        {
            token = token[Prefix.Length..];
        }

        return State.Sessions.GetValid(token);
    }

    /// <summary>Adds an operation whose path contains an app ID as "{app}". Only the app with this ID may send the request.</summary>
    protected void AddAppOperation(string method, string path, Func<ServiceRequest, Response> operation) =>
        AddOperation(method, path, request =>
    {
        if (request["app"] != request.HttpRequest.GetHeader("app-id"))
        {
            throw ServiceException.AccessDenied("zav.auth.appnotfound", $"The request was not sent by the app '{request["app"]}'.");
        }

        return operation(request);
    });

    /// <summary>
    /// Returns the player ID from the placeholder "{id}" in the path. Throws an error if a player requests the data of another player.
    /// </summary>
    /// <remarks>Requests from the app itself may access the data of all players.</remarks>
    protected string GetPlayerId(ServiceRequest request)
    {
        var playerId = $"{request.GetNumber("id")}";
        if (!IsFromApp(request.HttpRequest) && playerId != GetSession(request.HttpRequest).Owner)
        {
            throw ServiceException.AccessDenied("zav.auth.userunknown", $"The session does not belong to the player '{playerId}'.");
        }

        return playerId;
    }

    /// <summary>Returns whether the request was sent by the app itself instead of a player.</summary>
    /// <remarks>
    /// Always false without <see cref="BackendSettings.HasDeveloperAccess"/>, because any client can claim to be the app.
    /// </remarks>
    protected bool IsFromApp(Request request) => State.HasDeveloperAccess && request.GetHeader("auth-type") == "app";

    protected override void AuthorizeRequest(Request request)
    {
        if (!State.IsKnownApp(request.GetHeader("app-id")))
        {
            throw ServiceException.AccessDenied("zav.auth.appnotfound", $"The app '{request.GetHeader("app-id")}' is unknown.");
        }
    }

    /// <summary>
    /// Makes a message safe for a header. The message may quote the request, but headers allow only some characters and a limited length.
    /// </summary>
    private static string ToHeaderValue(string message) =>
        string.Concat(message.Take(MaximumMessageLength).Select(static character => char.IsBetween(character, ' ', '~') ? character : ' '));
}
