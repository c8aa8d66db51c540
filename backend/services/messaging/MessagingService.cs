using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Stores the players' contact data and delivers messages to them. E-mail goes to the <see cref="Mailbox"/>, other messages are only stored.
/// </summary>
internal sealed partial class MessagingService : GatewayService
{
    private const int MaxNotificationsPerHour = 20;
    private const int NotFound = 407;
    private const int Throttled = 4047;

    private readonly Records<Device> _devices;
    private readonly Records<EmailContact> _emails;
    private readonly Records<Notification> _notifications;
    private readonly Records<int> _campaigns;
    private readonly Mailbox _letters;

    public MessagingService(BackendState world)
        : base(world)
    {
        _devices = world.Records<Device>("push contacts");
        _emails = world.Records<EmailContact>("email contacts");
        _notifications = world.Records<Notification>("notifications");
        _campaigns = world.Records<int>("campaigns");
        _letters = new Mailbox(world);
        OnApp("PUT", "v1/app/{app}/channel/pn/id/{id}", SaveDevice);
        OnApp("PUT", "v1/app/{app}/channel/email/id/{id}", SaveEmail);
        OnApp("GET", "v1/app/{app}/channel/email/id/{id}", call => RespondWithEmail(call, contact =>
            new { qid = call.Number("id"), email = contact.Email, locale = contact.Locale }));
        OnApp("GET", "v1/app/{app}/channel/email/id/{id}/verify", call => RespondWithEmail(call, contact => new
        {
            verified = contact.IsVerified,
            email = contact.Email,
            verification_in_progress = !contact.IsVerified || contact.NewEmail != null,
            new_email = contact.NewEmail,
        }));
        OnApp("POST", "v1/app/{app}/channel/email/id/{id}/resend", call => RespondWithEmail(call, contact =>
        {
            SendVerificationLink(contact, PlayerOf(call));
            return null;
        }));
        On("GET", "v1/verify/{letter}", VerifyEmail);
        OnApp("POST", "v1/app/{app}/channel/{channel}/id/{id}/send", call =>
        {
            SessionOrApp(call);
            var error = Deliver(call["channel"], call["id"], call.Read<JsonObject>());
            return error == null ? CreateResponse() : CreateErrorResponse(error.Code, error.Message);
        });
        OnApp("POST", "v1/app/{app}/channel/{channel}/batchsend", SendBatch);
        OnApp("GET", "v1/app/{app}/campaign/status", ListCampaigns);
        AddConsentOperations(world);
        AddInboxOperations(world);
    }

    /// <summary>Accepts the links in verification e-mails without an app ID, because people open them in a browser.</summary>
    protected override void Admit(Request request)
    {
        if (!request.Address.AbsolutePath.StartsWith("/messaging/v1/verify/", StringComparison.Ordinal))
        {
            base.Admit(request);
        }
    }

    // The publisher's clients read "status" and "error", the studio's clients read "status_code" and "error_data".
    private static Response CreateResponse(object? data = null) => Response.Json(new { status = 0, status_code = 0, data });

    private static Response CreateErrorResponse(int code, string message) => Response.Json(new
    {
        status = 1,
        status_code = 1,
        error = new { code, message },
        error_data = new { code, category = "", msg = message },
    });

    /// <summary>Returns the session, or null if the app itself has sent the request.</summary>
    private Session? SessionOrApp(ServiceRequest call) => IsFromApp(call.Request) ? null : SessionOf(call.Request);

    private Response SaveDevice(ServiceRequest call)
    {
        var owner = PlayerOf(call);
        _devices.Set(owner, call.Read<Device>(), owner);
        return CreateResponse();
    }

    private Response SaveEmail(ServiceRequest call)
    {
        var owner = PlayerOf(call);
        var request = call.Read<EmailRequest>();
        if (!request.Email.Contains('@', StringComparison.Ordinal))
        {
            return CreateErrorResponse(400, "The address is malformed.");
        }

        var existing = _emails.Find(owner);
        var isVerified = existing is { IsVerified: true };
        var contact = isVerified && existing!.Email != request.Email
            ? existing with { Locale = request.Locale, NewEmail = request.Email }
            : new EmailContact(request.Email, request.Locale, isVerified);
        _emails.Set(owner, contact, owner);
        if (request.OptOut != null)
        {
            SaveChoice(owner, call["app"], new AppChoice(request.OptOut.Value, request.Categories), request.OptOut == 0);
        }

        var needsVerification = !contact.IsVerified || contact.NewEmail != null;
        if (needsVerification && contact != existing)
        {
            SendVerificationLink(contact, owner);
        }

        return CreateResponse(new { email = request.Email, locale = request.Locale, qid = call.Number("id") });
    }

    private Response RespondWithEmail(ServiceRequest call, Func<EmailContact, object?> createData)
    {
        var contact = _emails.Find(PlayerOf(call));
        return contact == null ? CreateErrorResponse(NotFound, "There is no address.") : CreateResponse(createData(contact));
    }

    private void SendVerificationLink(EmailContact contact, string owner)
    {
        var address = contact.NewEmail ?? contact.Email;
        var code = $"{owner}-{BackendState.NewId()}";
        World.Records<string>("email verifications").Set(code, address, owner);
        var letter = new Email(address, "Is this your address?", "Open the link, and we will know that it is yours.", World.Now)
        {
            Link = $"https://api.quenza.example/messaging/v1/verify/{code}",
        };
        _letters.Send(letter, owner);
    }

    private Response VerifyEmail(ServiceRequest call)
    {
        var owner = call["letter"].Split('-')[0];
        var address = World.Records<string>("email verifications").Find(call["letter"]);
        if (address == null || _emails.Find(owner) is not { } contact || address != (contact.NewEmail ?? contact.Email))
        {
            return Response.Text("This link has expired.", 404);
        }

        _emails.Set(owner, contact with { Email = address, IsVerified = true, NewEmail = null }, owner);
        return Response.Text("Thank you! We know now that this address is yours.");
    }

    private Response SendBatch(ServiceRequest call)
    {
        SessionOrApp(call);
        var results = new List<object>();
        foreach (var message in call.Read<List<JsonObject?>>())
        {
            var error = message?["qid"] is { } recipient
                ? Deliver(call["channel"], recipient.ToString(), message)
                : new DeliveryError(400, "A message has no recipient.");
            results.Add(error == null
                ? new { status_code = 0 }
                : new { status_code = 1, error = new { code = error.Code, message = error.Message } });
        }

        return CreateResponse(results);
    }

    /// <summary>Delivers a message. Returns null, or the error if the message cannot be delivered.</summary>
    private DeliveryError? Deliver(string channel, string recipient, JsonObject message)
    {
        if (message["template_id"] == null)
        {
            return new DeliveryError(400, "A message needs a template.");
        }

        if (channel == "email")
        {
            if (_emails.Find(recipient) is not { } contact)
            {
                return new DeliveryError(NotFound, "There is no address.");
            }

            _letters.Send(new Email(contact.Email, $"Letter {message["template_id"]}", $"{message["params"]}", World.Now), recipient);
            return null;
        }

        if (channel == "pn" && _devices.Find(recipient) == null)
        {
            return new DeliveryError(NotFound, "There is no device.");
        }

        var anHourAgo = World.Now.AddHours(-1);
        var recentNotifications = _notifications.FindByOwner(recipient).Count(notification => notification.Sent > anHourAgo);
        if (recentNotifications >= MaxNotificationsPerHour)
        {
            return new DeliveryError(Throttled, "That is enough for this hour.");
        }

        _notifications.Set(BackendState.NewId(), new Notification(channel, message, World.Now), recipient);
        return null;
    }

    private Response ListCampaigns(ServiceRequest call)
    {
        SessionOrApp(call);
        var ids = (call.Query("ids") ?? "").Split(',');
        var campaigns = ids.Select(id => (Id: id, Status: _campaigns.Find(id))).Where(static campaign => campaign.Status != 0);
        return CreateResponse(new { campaigns_status = campaigns.ToDictionary() });
    }

    private sealed record DeliveryError(int Code, string Message);

    private sealed record EmailRequest(string Email, string Locale, int? OptOut = null, JsonObject? Categories = null, string? PlayerIp = null);
}
