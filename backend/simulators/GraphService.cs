using System.Collections.Specialized;
using System.Globalization;
using System.Text;
using System.Web;

namespace Backend;

/// <summary>What programs can ask the practice network in the name of somebody who has signed in with them.</summary>
internal sealed class GraphService : SimulatorService
{
    private const string Scheme = "Bearer ";
    private const int LargestPicture = 1000;

    private readonly People _people;
    private readonly Records<long> _scores;
    private readonly Records<AppRequest> _requests;

    public GraphService(BackendState world)
        : base(world)
    {
        (_people, _scores) = (new People(world), world.Records<long>("network scores"));
        _requests = world.Records<AppRequest>("network requests");
        On("GET", "me", ShowPerson);
        On("GET", "me/friends", call => Response.Json(new { data = FriendsOf(Member(call)).Select(static friend => new { id = friend.Id, name = friend.Name }) }));
        On("GET", "me/permissions", call => Response.Json(
            new { data = (Member(call).Permissions ?? []).Select(static permission => new { permission, status = "granted" }) }));
        On("POST", "me/scores", SetScore);
        On("POST", "me/apprequests", SendRequest);
        On("GET", "{app}/scores", ListScores);
        On("GET", "{person}/picture", ShowPicture);
    }

    public override Response Refuse(ServiceException refusal) =>
        Response.Json(new { error = new { message = refusal.Message, type = "GraphException", code = refusal.Code } }, refusal.Status);

    private static NameValueCollection Fields(ServiceRequest call) => HttpUtility.ParseQueryString(Encoding.UTF8.GetString(call.Request.Body));

    /// <summary>Everybody knows everybody, but only who wants to tells it.</summary>
    private static IEnumerable<Person> FriendsOf(Membership member) =>
        member.Allows("user_friends") ? People.All.Where(person => person.Id != member.Person) : [];

    private static Response ShowPicture(ServiceRequest call)
    {
        var person = People.Get(call["person"]);
        return new Response(200, Portrait.Draw(People.All.ToList().IndexOf(person), Length("width"), Length("height")))
        {
            Headers = { ["Content-Type"] = "image/bmp" },
        };

        int Length(string name) => int.TryParse(call.Query(name), NumberStyles.None, CultureInfo.InvariantCulture, out var length)
            ? Math.Clamp(length, 1, LargestPicture)
            : 50;
    }

    /// <summary>Id and name, or the wanted fields as far as the network knows them.</summary>
    private Response ShowPerson(ServiceRequest call)
    {
        var member = Member(call);
        var person = People.Get(member.Person);
        var known = new Dictionary<string, object>
        {
            ["id"] = person.Id,
            ["name"] = person.Name,
            ["first_name"] = person.FirstName,
            ["last_name"] = person.LastName,
            ["installed"] = true,
        };
        if (member.Allows("email"))
        {
            known["email"] = person.Email;
        }

        var wanted = call.Query("fields")?.Split(',') ?? ["id", "name"];
        return Response.Json(wanted.Where(known.ContainsKey).ToDictionary(static field => field, field => known[field]));
    }

    private Response SetScore(ServiceRequest call)
    {
        if (!long.TryParse(Fields(call)["score"], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var score))
        {
            throw new ServiceException(400, "", 100, "The score is no number.");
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
        var (from, form, id) = (Sender(call), Fields(call), BackendState.NewId());
        string[] to = [.. (form["to"] ?? "").Split(',').Where(static person => People.All.Any(known => known.Id == person))];
        _requests.Set(id, new AppRequest(from, to, form["message"] ?? "", form["data"] ?? ""));
        return Response.Json(new { request = id, to });
    }

    private string Sender(ServiceRequest call) => _people.Find("FB", Token(call)) is ({ } person, false) ? person.Id : throw Unknown();

    private Membership Member(ServiceRequest call) => _people.Open(Token(call)) ?? throw Unknown();

    private static string Token(ServiceRequest call) => call.Request.Header("Authorization") is { } header && header.StartsWith(Scheme, StringComparison.Ordinal)
        ? header[Scheme.Length..]
        : "";

    private static ServiceException Unknown() => new(400, "", 190, "An active access token must be used to query information about the current user.");

    private sealed record AppRequest(string From, string[] To, string Message, string Data);
}
