using System.Collections.Specialized;
using System.Globalization;
using System.Text;
using System.Web;

namespace Backend;

/// <summary>The API of the simulated social network, which programs call on behalf of signed-in players.</summary>
internal sealed class GraphService : SimulatorService
{
    private const int LargestPicture = 1000;
    private const int DefaultPictureSize = 50;

    private readonly People _people;
    private readonly Records<long> _scores;
    private readonly Records<AppRequest> _requests;

    public GraphService(BackendState world)
        : base(world)
    {
        _people = new People(world);
        _scores = world.Records<long>("network scores");
        _requests = world.Records<AppRequest>("network requests");
        On("GET", "me", ShowPerson);
        On("GET", "me/friends", ListFriends);
        On("GET", "me/permissions", ListPermissions);
        On("POST", "me/scores", SetScore);
        On("POST", "me/apprequests", SendRequest);
        On("GET", "{app}/scores", ListScores);
        On("GET", "{person}/picture", ShowPicture);
    }

    public override Response Refuse(ServiceException refusal) =>
        Response.Json(new { error = new { message = refusal.Message, type = "GraphException", code = refusal.Code } }, refusal.Status);

    private static NameValueCollection Fields(ServiceRequest call) => HttpUtility.ParseQueryString(Encoding.UTF8.GetString(call.Request.Body));

    /// <summary>Returns the friends of a person, if the token allows access to them. All people are friends.</summary>
    private static IEnumerable<Person> FriendsOf(Membership member) =>
        member.Allows("user_friends") ? People.All.Where(person => person.Id != member.Person) : [];

    private static Response ShowPicture(ServiceRequest call)
    {
        var person = People.Get(call["person"]);
        var number = People.All.ToList().IndexOf(person);
        return new Response(200, Portrait.Draw(number, GetLength("width"), GetLength("height")))
        {
            Headers = { ["Content-Type"] = "image/bmp" },
        };

        int GetLength(string name)
        {
            var isNumber = int.TryParse(call.Query(name), NumberStyles.None, CultureInfo.InvariantCulture, out var length);
            return isNumber ? Math.Clamp(length, 1, LargestPicture) : DefaultPictureSize;
        }
    }

    private Response ListFriends(ServiceRequest call)
    {
        var friends = FriendsOf(Member(call));
        return Response.Json(new { data = friends.Select(static friend => new { id = friend.Id, name = friend.Name }) });
    }

    private Response ListPermissions(ServiceRequest call)
    {
        var permissions = Member(call).Permissions ?? [];
        return Response.Json(new { data = permissions.Select(static permission => new { permission, status = "granted" }) });
    }

    /// <summary>Returns the requested fields of the player's profile, or ID and name by default. Unknown fields are omitted.</summary>
    private Response ShowPerson(ServiceRequest call)
    {
        var member = Member(call);
        var person = People.Get(member.Person);
        var fields = new Dictionary<string, object>
        {
            ["id"] = person.Id,
            ["name"] = person.Name,
            ["first_name"] = person.FirstName,
            ["last_name"] = person.LastName,
            ["installed"] = true,
        };
        if (member.Allows("email"))
        {
            fields["email"] = person.Email;
        }

        var requested = call.Query("fields")?.Split(',') ?? ["id", "name"];
        return Response.Json(requested.Where(fields.ContainsKey).ToDictionary(static field => field, field => fields[field]));
    }

    private Response SetScore(ServiceRequest call)
    {
        if (!long.TryParse(Fields(call)["score"], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var score))
        {
            throw new ServiceException(400, "", 100, "The score is not a number.");
        }

        _scores.Set(Member(call).Person, score);
        return Response.Json(new { success = true });
    }

    private Response ListScores(ServiceRequest call)
    {
        var member = Member(call);
        var scores = FriendsOf(member).Append(People.Get(member.Person))
            .Select(person => new { score = _scores.Find(person.Id), user = new { id = person.Id, name = person.Name } })
            .Where(static entry => entry.score != 0);
        return Response.Json(new { data = scores.OrderByDescending(static entry => entry.score) });
    }

    private Response SendRequest(ServiceRequest call)
    {
        var sender = GetSender(call);
        var form = Fields(call);
        var id = BackendState.NewId();
        var recipients = (form["to"] ?? "").Split(',');
        string[] to = [.. recipients.Where(static recipient => People.All.Any(person => person.Id == recipient))];
        _requests.Set(id, new AppRequest(sender, to, form["message"] ?? "", form["data"] ?? ""));
        return Response.Json(new { request = id, to });
    }

    /// <summary>Returns the ID of the person who sends a request. Unlike other operations, this also accepts identity tokens.</summary>
    private string GetSender(ServiceRequest call)
    {
        var (person, isExpired) = _people.Find("FB", Token(call));
        if (person == null || isExpired)
        {
            throw Unknown();
        }

        return person.Id;
    }

    private Membership Member(ServiceRequest call) => _people.Open(Token(call)) ?? throw Unknown();

    private static string Token(ServiceRequest call) => call.Request.GetBearerToken() ?? "";

    private static ServiceException Unknown() =>
    new(400, "", 190, "An active access token must be used to query information about the current user.");

    private sealed record AppRequest(string From, string[] To, string Message, string Data);
}
