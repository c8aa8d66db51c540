using System.Collections.Specialized;
using System.Globalization;
using System.Text;
using System.Web;

namespace Backend;

/// <summary>The API of the simulated social network, which programs call on behalf of signed-in players.</summary>
internal sealed class GraphService : PracticeService
{
    private const string Scheme = "Bearer ";
    private const int LargestPicture = 1000;

    private readonly People _people;
    private readonly Records<long> _scores;
    private readonly Records<AppRequest> _requests;

    public GraphService(World world)
        : base(world)
    {
        (_people, _scores) = (new People(world), world.Records<long>("network scores"));
        _requests = world.Records<AppRequest>("network requests");
        On("GET", "me", ShowPerson);
        On("GET", "me/friends", call => Answer.Json(new { data = FriendsOf(Member(call)).Select(static friend => new { id = friend.Id, name = friend.Name }) }));
        On("GET", "me/permissions", call => Answer.Json(
            new { data = (Member(call).Permissions ?? []).Select(static permission => new { permission, status = "granted" }) }));
        On("POST", "me/scores", SetScore);
        On("POST", "me/apprequests", SendRequest);
        On("GET", "{app}/scores", ListScores);
        On("GET", "{person}/picture", ShowPicture);
    }

    public override Answer Refuse(Refusal refusal) =>
        Answer.Json(new { error = new { message = refusal.Message, type = "GraphException", code = refusal.Code } }, refusal.Status);

    private static NameValueCollection Fields(Call call) => HttpUtility.ParseQueryString(Encoding.UTF8.GetString(call.Request.Body));

    /// <summary>Returns the friends of a person, if the token allows access to them. All people are friends.</summary>
    private static IEnumerable<Person> FriendsOf(Membership member) =>
        member.Allows("user_friends") ? People.All.Where(person => person.Id != member.Person) : [];

    private static Answer ShowPicture(Call call)
    {
        var person = People.Get(call["person"]);
        return new Answer(200, Portrait.Draw(People.All.ToList().IndexOf(person), Length("width"), Length("height")))
        {
            Headers = { ["Content-Type"] = "image/bmp" },
        };

        int Length(string name) => int.TryParse(call.Query(name), NumberStyles.None, CultureInfo.InvariantCulture, out var length)
            ? Math.Clamp(length, 1, LargestPicture)
            : 50;
    }

    /// <summary>Returns the requested fields of the player's profile, or ID and name by default. Unknown fields are omitted.</summary>
    private Answer ShowPerson(Call call)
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
        return Answer.Json(wanted.Where(known.ContainsKey).ToDictionary(static field => field, field => known[field]));
    }

    private Answer SetScore(Call call)
    {
        if (!long.TryParse(Fields(call)["score"], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var score))
        {
            throw new Refusal(400, "", 100, "The score is no number.");
        }

        _scores.Set(Member(call).Person, score);
        return Answer.Json(new { success = true });
    }

    private Answer ListScores(Call call)
    {
        var member = Member(call);
        var scores = FriendsOf(member).Append(People.Get(member.Person))
            .Select(person => new { score = _scores.Find(person.Id), user = new { id = person.Id, name = person.Name } })
            .Where(static entry => entry.score != 0);
        return Answer.Json(new { data = scores.OrderByDescending(static entry => entry.score) });
    }

    private Answer SendRequest(Call call)
    {
        var (from, form, id) = (Sender(call), Fields(call), World.NewId());
        string[] to = [.. (form["to"] ?? "").Split(',').Where(static person => People.All.Any(known => known.Id == person))];
        _requests.Set(id, new AppRequest(from, to, form["message"] ?? "", form["data"] ?? ""));
        return Answer.Json(new { request = id, to });
    }

    private string Sender(Call call) => _people.Find("FB", Token(call)) is ({ } person, false) ? person.Id : throw Unknown();

    private Membership Member(Call call) => _people.Open(Token(call)) ?? throw Unknown();

    private static string Token(Call call) => call.Request.Header("Authorization") is { } header && header.StartsWith(Scheme, StringComparison.Ordinal)
        ? header[Scheme.Length..]
        : "";

    private static Refusal Unknown() => new(400, "", 190, "An active access token must be used to query information about the current user.");

    private sealed record AppRequest(string From, string[] To, string Message, string Data);
}
