using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>A person's account for all of the publisher's applications, with the logins that the person has attached.</summary>
public sealed record UserAccount
{
    private static readonly JsonMapping<UserAccount> Mapping = new JsonMapping<UserAccount>("UserAccount")
        .Id("id", static record => record.Id.Value, static (record, id) => record.Id = new Qid(id))
        .Flag("created", static record => record.Created, static (record, created) => record.Created = created)
        .Text("name", static record => record.Name, static (record, name) => record.Name = name)
        .Custom("email", static record => record.Email?.ToJson(), static (record, reader) => record.Email = EmailState.Parse(reader))
        .Custom(
            "facebook",
            static record => record.Facebook?.ToJson(),
            static (record, reader) => record.Facebook = FacebookState.Parse(reader))
        .Custom("siwa", static record => record.Siwa?.ToJson(), static (record, reader) => record.Siwa = SiwaState.Parse(reader))
        .Custom(
            "password",
            static record => record.Password?.ToJson(),
            static (record, reader) => record.Password = EmailPassword.Parse(reader))
        .Custom("google", static record => record.Google?.ToJson(), static (record, reader) => record.Google = GoogleState.Parse(reader));

    public UserAccount()
    {
    }

    public UserAccount(
        Qid id,
        string? name,
        EmailState? email,
        FacebookState? facebook,
        SiwaState? siwa,
        EmailPassword? password,
        GoogleState? google,
        bool created)
    {
        Id = id;
        Name = name;
        Created = created;
        Email = email;
        Facebook = facebook;
        Siwa = siwa;
        Password = password;
        Google = google;
    }

    public Qid Id { get; set; }

    public string? Name { get; set; }

    public EmailState? Email { get; set; }

    public FacebookState? Facebook { get; set; }

    public SiwaState? Siwa { get; set; }

    public EmailPassword? Password { get; set; }

    public GoogleState? Google { get; set; }

    /// <summary>Whether the account was created by the request that returned it.</summary>
    public bool Created { get; set; }

    public static UserAccount? Parse(string? text) => Mapping.Read(text);

    public static UserAccount? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
