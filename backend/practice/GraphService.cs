/*
 * Answers the calls of the social network with JSON, or with a bitmap for pictures. The
 * constructor ties each route to a handler. Handlers resolve the bearer token to a Membership
 * through Member, except that SendRequest uses GetSender and ShowPicture reads no token. Scores
 * and app requests are kept in Records obtained from the World, while the people come from the
 * list People.All.
 */
using System.Collections.Specialized;
using System.Globalization;
using System.Text;
using System.Web;

namespace Backend;

/// <summary>The API of the simulated social network, which programs call on behalf of signed-in players.</summary>
internal sealed class GraphService : PracticeService
{
    private const int LargestPicture = 1000;
    private const int DefaultPictureSize = 50;

    private readonly People _people;
    private readonly Records<long> _scores;
    private readonly Records<AppRequest> _requests;

    public GraphService(World world)
        : base(world)
    {
        _people = new People(world);
        // Holds scores by person ID only; the app named in the path of a score list plays no part
        // in the lookup.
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

    /// <summary>
    /// The HTTP status and the code in the body are separate: a bad token gives status 400 with
    /// code 190.
    /// </summary>
    public override Answer Refuse(Refusal refusal) =>
        Answer.Json(new { error = new { message = refusal.Message, type = "GraphException", code = refusal.Code } }, refusal.Status);

    /// <summary>
    /// Reads the body as a URL-encoded form. A missing field is null, and a repeated one is joined
    /// with commas, so to=1001&amp;to=1002 reads the same as to=1001,1002.
    /// </summary>
    private static NameValueCollection Fields(Call call) => HttpUtility.ParseQueryString(Encoding.UTF8.GetString(call.Request.Body));

    /// <summary>Returns the friends of a person, if the token allows access to them. All people are friends.</summary>
    private static IEnumerable<Person> FriendsOf(Membership member) =>
        member.Allows("user_friends") ? People.All.Where(person => person.Id != member.Person) : [];

    private static Answer ShowPicture(Call call)
    {
        var person = People.Get(call["person"]);
        // The zero-based position in People.All is the number passed to the drawing, so reordering
        // that list changes it.
        var number = People.All.ToList().IndexOf(person);
        return new Answer(200, Portrait.Draw(number, GetLength("width"), GetLength("height")))
        {
            Headers = { ["Content-Type"] = "image/bmp" },
        };

        int GetLength(string name)
        {
            // Only plain digits count as a number. A missing value, -5 or one too large for an int
            // gives 50, while 0 becomes 1 and 5000 becomes 1000.
            var isNumber = int.TryParse(call.Query(name), NumberStyles.None, CultureInfo.InvariantCulture, out var length);
            return isNumber ? Math.Clamp(length, 1, LargestPicture) : DefaultPictureSize;
        }
    }

    private Answer ListFriends(Call call)
    {
        var friends = FriendsOf(Member(call));
        return Answer.Json(new { data = friends.Select(static friend => new { id = friend.Id, name = friend.Name }) });
    }

    private Answer ListPermissions(Call call)
    {
        var permissions = Member(call).Permissions ?? [];
        return Answer.Json(new { data = permissions.Select(static permission => new { permission, status = "granted" }) });
    }

    /// <summary>Returns the requested fields of the player's profile, or ID and name by default. Unknown fields are omitted.</summary>
    private Answer ShowPerson(Call call)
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
        // Without the permission the field never enters the dictionary, so asking for it omits it
        // instead of failing.
        if (member.Allows("email"))
        {
            fields["email"] = person.Email;
        }

        var requested = call.Query("fields")?.Split(',') ?? ["id", "name"];
        return Answer.Json(requested.Where(fields.ContainsKey).ToDictionary(static field => field, field => fields[field]));
    }

    private Answer SetScore(Call call)
    {
        // Checked before the token, so a bad score is reported even if the token is invalid too. A
        // leading minus sign is accepted.
        if (!long.TryParse(Fields(call)["score"], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var score))
        {
            throw new Refusal(400, "", 100, "The score is not a number.");
        }

        _scores.Set(Member(call).Person, score);
        return Answer.Json(new { success = true });
    }

    private Answer ListScores(Call call)
    {
        var member = Member(call);
        // The player's own entry is appended regardless of user_friends; without that permission
        // it is the only candidate. Entries with score 0 are dropped.
        var scores = FriendsOf(member).Append(People.Get(member.Person))
            .Select(person => new { score = _scores.Find(person.Id), user = new { id = person.Id, name = person.Name } })
            .Where(static entry => entry.score != 0);
        return Answer.Json(new { data = scores.OrderByDescending(static entry => entry.score) });
    }

    private Answer SendRequest(Call call)
    {
        var sender = GetSender(call);
        var form = Fields(call);
        var id = World.NewId();
        var recipients = (form["to"] ?? "").Split(',');
        // IDs that belong to nobody are dropped silently. The request is stored even if none
        // remain, and the answer lists those that were kept.
        string[] to = [.. recipients.Where(static recipient => People.All.Any(person => person.Id == recipient))];
        _requests.Set(id, new AppRequest(sender, to, form["message"] ?? "", form["data"] ?? ""));
        return Answer.Json(new { request = id, to });
    }

    /// <summary>Returns the ID of the person who sends a request. Unlike other operations, this also accepts identity tokens.</summary>
    private string GetSender(Call call)
    {
        // Only tokens of the network "FB" are looked up. An expired token gets the same refusal as
        // an unknown one.
        var (person, isExpired) = _people.Find("FB", Token(call));
        if (person == null || isExpired)
        {
            throw Unknown();
        }

        return person.Id;
    }

    private Membership Member(Call call) => _people.Open(Token(call)) ?? throw Unknown();

    private static string Token(Call call) => call.Request.GetBearerToken() ?? "";

    private static Refusal Unknown() =>
    new(400, "", 190, "An active access token must be used to query information about the current user.");

    private sealed record AppRequest(string From, string[] To, string Message, string Data);
}
