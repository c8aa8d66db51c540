using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Knows where players get their messages and delivers them: e-mail to the letter box, the rest to what it keeps. Who is signed in speaks
/// for himself alone. What goes wrong inside a service is told in an envelope.
/// </summary>
internal sealed partial class MessagingService : GatewayService
{
    private const int MostNotificationsAnHour = 20;
    private const int NotFound = 407;
    private const int Throttled = 4047;

    private readonly Records<Device> _devices;
    private readonly Records<EmailContact> _emails;
    private readonly Records<Notification> _notifications;
    private readonly Records<int> _campaigns;
    private readonly LetterBox _letters;

    public MessagingService(World world)
        : base(world)
    {
        _devices = world.Records<Device>("push contacts");
        _emails = world.Records<EmailContact>("email contacts");
        _notifications = world.Records<Notification>("notifications");
        _campaigns = world.Records<int>("campaigns");
        _letters = new LetterBox(world);
        OnApp("PUT", "v1/app/{app}/channel/pn/id/{id}", SaveDevice);
        OnApp("PUT", "v1/app/{app}/channel/email/id/{id}", SaveEmail);
        OnApp("GET", "v1/app/{app}/channel/email/id/{id}", call => WithEmail(call, contact =>
            new { qid = call.Number("id"), email = contact.Email, locale = contact.Locale }));
        OnApp("GET", "v1/app/{app}/channel/email/id/{id}/verify", call => WithEmail(call, contact => new
        {
            verified = contact.IsVerified,
            email = contact.Email,
            verification_in_progress = !contact.IsVerified || contact.NewEmail != null,
            new_email = contact.NewEmail,
        }));
        OnApp("POST", "v1/app/{app}/channel/email/id/{id}/resend", call => WithEmail(call, contact =>
        {
            AskToVerify(contact, PlayerOf(call));
            return null;
        }));
        On("GET", "v1/verify/{letter}", Verify);
        OnApp("POST", "v1/app/{app}/channel/{channel}/id/{id}/send", call =>
        {
            SessionOrApp(call);
            return Outcome(Deliver(call["channel"], call["id"], call.Read<JsonObject>()));
        });
        OnApp("POST", "v1/app/{app}/channel/{channel}/batchsend", SendBatch);
        OnApp("GET", "v1/app/{app}/campaign/status", ReadCampaigns);
        AddConsent(world);
        AddInboxes(world);
    }

    /// <summary>The link in a letter is opened by people, not by apps.</summary>
    protected override void Admit(Request request)
    {
        if (!request.Address.AbsolutePath.StartsWith("/messaging/v1/verify/", StringComparison.Ordinal))
        {
            base.Admit(request);
        }
    }

    // The publisher's clients read the first member of each pair, the studio's the second.
    private static Answer Done(object? data = null) => Answer.Json(new { status = 0, status_code = 0, data });

    private static Answer Failed(int code, string message) => Answer.Json(new
    {
        status = 1,
        status_code = 1,
        error = new { code, message },
        error_data = new { code, category = "", msg = message },
    });

    private static Answer Outcome((int Code, string Message)? fault) => fault is var (code, message) ? Failed(code, message) : Done();

    /// <summary>None when the app itself asks.</summary>
    private Session? SessionOrApp(Call call) => IsFromApp(call.Request) ? null : SessionOf(call.Request);

    private Answer SaveDevice(Call call)
    {
        var owner = PlayerOf(call);
        _devices.Set(owner, call.Read<Device>(), owner);
        return Done();
    }

    private Answer SaveEmail(Call call)
    {
        var (owner, wish) = (PlayerOf(call), call.Read<EmailWish>());
        if (!wish.Email.Contains('@', StringComparison.Ordinal))
        {
            return Failed(400, "The address is malformed.");
        }

        var known = _emails.Find(owner);
        var contact = known is { IsVerified: true } && known.Email != wish.Email
            ? known with { Locale = wish.Locale, NewEmail = wish.Email }
            : new EmailContact(wish.Email, wish.Locale, known?.Email == wish.Email && known.IsVerified);
        _emails.Set(owner, contact, owner);
        if (wish.OptOut != null)
        {
            Choose(owner, call["app"], new AppChoice(wish.OptOut.Value, wish.Categories), wish.OptOut == 0);
        }

        if (known != contact && (!contact.IsVerified || contact.NewEmail != null))
        {
            AskToVerify(contact, owner);
        }

        return Done(new { email = wish.Email, locale = wish.Locale, qid = call.Number("id") });
    }

    private Answer WithEmail(Call call, Func<EmailContact, object?> read) =>
        _emails.Find(PlayerOf(call)) is { } contact ? Done(read(contact)) : Failed(NotFound, "There is no address.");

    private void AskToVerify(EmailContact contact, string owner)
    {
        var code = $"{owner}-{World.NewId()}";
        World.Records<string>("email verifications").Set(code, contact.NewEmail ?? contact.Email, owner);
        _letters.Send(
            new Letter(contact.NewEmail ?? contact.Email, "Is this your address?", "Open the link, and we will know that it is yours.", World.Now)
            {
                Link = $"https://api.quenza.example/messaging/v1/verify/{code}",
            },
            owner);
    }

    private Answer Verify(Call call)
    {
        var owner = call["letter"].Split('-')[0];
        var address = World.Records<string>("email verifications").Find(call["letter"]);
        if (address == null || _emails.Find(owner) is not { } contact || address != (contact.NewEmail ?? contact.Email))
        {
            return Answer.Text("This link has expired.", 404);
        }

        _emails.Set(owner, contact with { Email = address, IsVerified = true, NewEmail = null }, owner);
        return Answer.Text("Thank you! We know now that this address is yours.");
    }

    private Answer SendBatch(Call call)
    {
        SessionOrApp(call);
        var entries = new List<object>();
        foreach (var message in call.Read<List<JsonObject?>>())
        {
            var fault = message?["qid"] is { } recipient
                ? Deliver(call["channel"], recipient.ToString(), message)
                : (400, "A message has no recipient.");
            entries.Add(fault is var (code, text)
                ? new { status_code = 1, error = new { code, message = text } }
                : new { status_code = 0 });
        }

        return Done(entries);
    }

    /// <summary>None when the message is on its way.</summary>
    private (int Code, string Message)? Deliver(string channel, string recipient, JsonObject message)
    {
        if (message["template_id"] == null)
        {
            return (400, "A message needs a template.");
        }

        if (channel == "email")
        {
            if (_emails.Find(recipient) is not { } contact)
            {
                return (NotFound, "There is no address.");
            }

            _letters.Send(new Letter(contact.Email, $"Letter {message["template_id"]}", $"{message["params"]}", World.Now), recipient);
            return null;
        }

        if (channel == "pn" && _devices.Find(recipient) == null)
        {
            return (NotFound, "There is no device.");
        }

        if (_notifications.Of(recipient).Count(sent => sent.Sent > World.Now.AddHours(-1)) >= MostNotificationsAnHour)
        {
            return (Throttled, "That is enough for this hour.");
        }

        _notifications.Set(World.NewId(), new Notification(channel, message, World.Now), recipient);
        return null;
    }

    private Answer ReadCampaigns(Call call)
    {
        SessionOrApp(call);
        var known = (call.Query("ids") ?? "").Split(',')
            .Select(id => (Id: id, Status: _campaigns.Find(id))).Where(static campaign => campaign.Status != 0);
        return Done(new { campaigns_status = known.ToDictionary(static campaign => campaign.Id, static campaign => campaign.Status) });
    }

    private sealed record EmailWish(string Email, string Locale, int? OptOut = null, JsonObject? Categories = null, string? PlayerIp = null);
}
