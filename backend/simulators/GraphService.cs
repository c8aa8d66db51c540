/*
 * Serves profiles, friends, permissions, scores, app requests and pictures of simulated people.
 * Except for pictures, the handlers identify the player by the bearer token, through GetTokenInfo
 * or, when sending app requests, GetSender. The token's permissions decide what is visible:
 * GetFriends narrows both the friend list and the score list. Failures are thrown as
 * ServiceException, which CreateErrorResponse turns into the error format of this API. Only scores
 * and app requests are stored by this class.
 */
using System.Collections.Specialized;
using System.Globalization;
using System.Text;
using System.Web;

namespace Backend;

/// <summary>The API of the simulated social network, which programs call on behalf of signed-in players.</summary>
internal sealed class GraphService : SimulatorService
{
    private const int InvalidParameterCode = 100;
    private const int InvalidTokenCode = 190;
    /// <summary>
    /// Bounds the width and the height, and thereby the size of the image that one query can have
    /// drawn.
    /// </summary>
    private const int MaximumPictureSize = 1000;
    private const int DefaultPictureSize = 50;

    private readonly People _people;
    /// <summary>
    /// The key is the person's ID alone, so a person has one score whichever app sets it, and a new
    /// score replaces the old one even if it is lower.
    /// </summary>
    private readonly Records<long> _scores;
    private readonly Records<AppRequest> _requests;

    public GraphService(BackendState state)
        : base(state)
    {
        _people = new People(state);
        _scores = state.Records<long>("network scores");
        _requests = state.Records<AppRequest>("network requests");
        AddOperation("GET", "me", GetProfile);
        AddOperation("GET", "me/friends", ListFriends);
        AddOperation("GET", "me/permissions", ListPermissions);
        AddOperation("POST", "me/scores", SetScore);
        AddOperation("POST", "me/apprequests", SendRequest);
        AddOperation("GET", "{app}/scores", ListScores);
        AddOperation("GET", "{person}/picture", GetPicture);
    }

    public override Response CreateErrorResponse(ServiceException exception) =>
        Response.Json(
            new { error = new { message = exception.Message, type = "GraphException", code = exception.Code } }, exception.Status);

    /// <summary>
    /// Parses the body as a URL-encoded form. A missing field reads as null, and a repeated one is
    /// joined with commas: "to=1&amp;to=2" reads as "1,2", the same as a single comma-separated
    /// field.
    /// </summary>
    private static NameValueCollection ReadForm(ServiceRequest request) =>
        HttpUtility.ParseQueryString(Encoding.UTF8.GetString(request.HttpRequest.Body));

    /// <summary>
    /// Returns the friends of the token's owner, or no one if the token does not allow access to friends. In this network, everyone is
    /// friends with everyone.
    /// </summary>
    private static IEnumerable<Person> GetFriends(TokenInfo tokenInfo) =>
        tokenInfo.Allows("user_friends") ? People.All.Where(person => person.Id != tokenInfo.Person) : [];

    private static Response GetPicture(ServiceRequest request)
    {
        var person = People.Get(request["person"]);
        // The position in the list selects the portrait, so reordering the people changes their
        // pictures.
        var personIndex = People.All.ToList().IndexOf(person);
        return new Response(200, Portrait.Draw(personIndex, GetRequestedLength("width"), GetRequestedLength("height")))
        {
            Headers = { ["Content-Type"] = "image/bmp" },
        };

        int GetRequestedLength(string name)
        {
            // Only plain digits count as a number. "0" becomes 1 and "5000" becomes 1000, while
            // "-5", a missing value or one too large for an int gives the default of 50.
            var isNumber = int.TryParse(request.GetQueryParameter(name), NumberStyles.None, CultureInfo.InvariantCulture, out var length);
            return isNumber ? Math.Clamp(length, 1, MaximumPictureSize) : DefaultPictureSize;
        }
    }

    private Response ListFriends(ServiceRequest request)
    {
        var friends = GetFriends(GetTokenInfo(request));
        return Response.Json(new { data = friends.Select(static friend => new { id = friend.Id, name = friend.Name }) });
    }

    private Response ListPermissions(ServiceRequest request)
    {
        // A token without a permission list gives an empty result, not an error.
        var permissions = GetTokenInfo(request).Permissions ?? [];
        return Response.Json(new { data = permissions.Select(static permission => new { permission, status = "granted" }) });
    }

    /// <summary>Returns the requested fields of the player's profile, or ID and name by default. Unknown fields are omitted.</summary>
    private Response GetProfile(ServiceRequest request)
    {
        var tokenInfo = GetTokenInfo(request);
        var person = People.Get(tokenInfo.Person);
        var fields = new Dictionary<string, object>
        {
            ["id"] = person.Id,
            ["name"] = person.Name,
            ["first_name"] = person.FirstName,
            ["last_name"] = person.LastName,
            ["installed"] = true,
        };
        // Without this permission, the field is unknown to the code below, so a request for it is
        // left unanswered rather than refused.
        if (tokenInfo.Allows("email"))
        {
            fields["email"] = person.Email;
        }

        // Names must match exactly: "name,shoe" returns only the name, and "id, name" only the ID,
        // because the space is not trimmed.
        var requested = request.GetQueryParameter("fields")?.Split(',') ?? ["id", "name"];
        return Response.Json(requested.Where(fields.ContainsKey).ToDictionary(static field => field, field => fields[field]));
    }

    private Response SetScore(ServiceRequest request)
    {
        // Allows a sign but no spaces or separators: "-5" is a score, "1,000" is not. The number
        // is checked before the token, so a request in which both are wrong reports the number.
        if (!long.TryParse(ReadForm(request)["score"], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var score))
        {
            throw new ServiceException(400, "", InvalidParameterCode, "The score is not a number.");
        }

        _scores.Set(GetTokenInfo(request).Person, score);
        return Response.Json(new { success = true });
    }

    private Response ListScores(ServiceRequest request)
    {
        var tokenInfo = GetTokenInfo(request);
        // GetFriends leaves out the token's owner, so he is appended here. Without access to
        // friends, the list contains at most his own score.
        var scores = GetFriends(tokenInfo).Append(People.Get(tokenInfo.Person))
            .Select(person => new { score = _scores.Find(person.Id), user = new { id = person.Id, name = person.Name } })
            .Where(static entry => entry.score != 0);
        return Response.Json(new { data = scores.OrderByDescending(static entry => entry.score) });
    }

    private Response SendRequest(ServiceRequest request)
    {
        var sender = GetSender(request);
        var form = ReadForm(request);
        var id = BackendState.CreateId();
        var recipients = (form["to"] ?? "").Split(',');
        // Unknown IDs are dropped without an error. The request is stored even if no one is left,
        // and the response tells the client which recipients were accepted.
        string[] to = [.. recipients.Where(static recipient => People.All.Any(person => person.Id == recipient))];
        _requests.Set(id, new AppRequest(sender, to, form["message"] ?? "", form["data"] ?? ""));
        return Response.Json(new { request = id, to });
    }

    /// <summary>Returns the ID of the person who sends a request. Unlike other operations, this also accepts identity tokens.</summary>
    private string GetSender(ServiceRequest request)
    {
        // The owner of an expired token can still be returned, so the expiry needs its own check.
        var (person, isExpired) = _people.FindTokenOwner("FB", GetToken(request));
        if (person == null || isExpired)
        {
            throw CreateTokenError();
        }

        return person.Id;
    }

    private TokenInfo GetTokenInfo(ServiceRequest request) => _people.FindTokenInfo(GetToken(request)) ?? throw CreateTokenError();

    private static string GetToken(ServiceRequest request) => request.HttpRequest.GetBearerToken() ?? "";

    /// <summary>
    /// Used for a token that is missing, unknown or expired alike, so the client cannot tell these
    /// cases apart by the error.
    /// </summary>
    private static ServiceException CreateTokenError() =>
        new(400, "", InvalidTokenCode, "An active access token must be used to query information about the current user.");

    private sealed record AppRequest(string From, string[] To, string Message, string Data);
}
