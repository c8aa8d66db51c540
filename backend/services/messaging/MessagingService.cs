/*
 * Registers players' devices and e-mail addresses, has addresses confirmed through a link, and
 * sends messages singly or in batches. The constructor opens the record sets and maps each route
 * to a handler. SaveEmail stores a contact and may send a link, whose code VerifyEmail later
 * exchanges for a confirmed address. Both sending operations use Deliver, which returns an error
 * as a value instead of throwing, so a refused message does not stop the rest of a batch. Contacts
 * and devices are stored under the player's ID, by which Deliver finds them.
 */
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Stores the players' contact data and delivers messages to them. E-mail goes to the <see cref="Mailbox"/>, and other messages are
/// only stored.
/// </summary>
internal sealed partial class MessagingService : GatewayService
{
    private const int MaxNotificationsPerHour = 20;
    private const int NotFoundCode = 407;
    private const int ThrottledCode = 4047;
    private const string PushNotificationChannel = "pn";

    private readonly Records<Device> _devices;
    private readonly Records<EmailContact> _emails;
    private readonly Records<Notification> _notifications;
    private readonly Records<int> _campaigns;
    private readonly Mailbox _mailbox;

    public MessagingService(BackendState state)
        : base(state)
    {
        _devices = state.Records<Device>("push contacts");
        _emails = state.Records<EmailContact>("email contacts");
        _notifications = state.Records<Notification>("notifications");
        _campaigns = state.Records<int>("campaigns");
        _mailbox = new Mailbox(state);
        AddAppOperation("PUT", "v1/app/{app}/channel/pn/id/{id}", SaveDevice);
        AddAppOperation("PUT", "v1/app/{app}/channel/email/id/{id}", SaveEmail);
        AddAppOperation("GET", "v1/app/{app}/channel/email/id/{id}", request => RespondWithEmailContact(request, contact =>
            new { qid = request.GetNumber("id"), email = contact.Email, locale = contact.Locale }));
        // While a verified address waits to be replaced, "verified" and "verification_in_progress"
        // are both true: "email" is still the old address and "new_email" the one to be confirmed.
        AddAppOperation("GET", "v1/app/{app}/channel/email/id/{id}/verify", request => RespondWithEmailContact(request, contact => new
        {
            verified = contact.IsVerified,
            email = contact.Email,
            verification_in_progress = !contact.IsVerified || contact.NewEmail != null,
            new_email = contact.NewEmail,
        }));
        // Each call stores a further code. Links sent earlier keep working as long as they are for
        // the address that is awaiting confirmation.
        AddAppOperation("POST", "v1/app/{app}/channel/email/id/{id}/resend", request => RespondWithEmailContact(request, contact =>
        {
            SendVerificationLink(contact, GetPlayerId(request));
            return null;
        }));
        AddOperation("GET", "v1/verify/{code}", VerifyEmail);
        // The ID in the path is the recipient, not the sender, and is used as it stands instead of
        // going through GetPlayerId.
        AddAppOperation("POST", "v1/app/{app}/channel/{channel}/id/{id}/send", request =>
        {
            RequireSessionOrApp(request.HttpRequest);
            var error = Deliver(request["channel"], request["id"], request.ReadBody<JsonObject>());
            return error == null ? CreateResponse() : CreateErrorResponse(error.Code, error.Message);
        });
        AddAppOperation("POST", "v1/app/{app}/channel/{channel}/batchsend", SendBatch);
        AddAppOperation("GET", "v1/app/{app}/campaign/status", ListCampaigns);
        AddConsentOperations(state);
        AddInboxOperations(state);
    }

    /// <summary>Requires an app ID, except for the links in verification e-mails, because players open them in a browser.</summary>
    protected override void AuthorizeRequest(Request request)
    {
        // This prefix, the "v1/verify/{code}" route and the link built in SendVerificationLink
        // must change together, or the links in the e-mails stop working.
        if (!request.Url.AbsolutePath.StartsWith("/messaging/v1/verify/", StringComparison.Ordinal))
        {
            base.AuthorizeRequest(request);
        }
    }

    // The publisher's clients read "status" and "error", the studio's clients read "status_code" and "error_data".
    private static Response CreateResponse(object? data = null) => Response.Json(new { status = 0, status_code = 0, data });

    /// <summary>Creates a response with the HTTP status 200 that describes an error in its body.</summary>
    private static Response CreateErrorResponse(int code, string message) => Response.Json(new
    {
        status = 1,
        status_code = 1,
        error = new { code, message },
        error_data = new { code, category = "", msg = message },
    });

    /// <summary>Returns the sender's session, or null if the request was sent by the app itself instead of a player.</summary>
    private Session? GetSessionUnlessFromApp(ServiceRequest request) =>
        IsFromApp(request.HttpRequest) ? null : GetSession(request.HttpRequest);

    private Response SaveDevice(ServiceRequest request)
    {
        var playerId = GetPlayerId(request);
        // The player's ID is the key, so a player has one device and registering another replaces
        // it.
        _devices.Set(playerId, request.ReadBody<Device>(), owner: playerId);
        return CreateResponse();
    }

    private Response SaveEmail(ServiceRequest request)
    {
        var playerId = GetPlayerId(request);
        var body = request.ReadBody<EmailRequest>();
        if (!body.Email.Contains('@', StringComparison.Ordinal))
        {
            return CreateErrorResponse(400, "The address is malformed.");
        }

        // With a verified "a@x", a request for "b@x" keeps "a@x" and puts "b@x" in NewEmail. A
        // later request for "a@x" builds a new contact that stays verified and does not carry
        // "b@x" over. An unverified address is replaced at once and remains unverified.
        var existing = _emails.Find(playerId);

        // A verified address is only replaced when the new address is verified as well.
        var contact = existing is { IsVerified: true } && existing.Email != body.Email
            ? existing with { Locale = body.Locale, NewEmail = body.Email }
            : new EmailContact(body.Email, body.Locale, IsVerified: existing?.IsVerified == true);
        _emails.Set(playerId, contact, owner: playerId);
        // Without an opt-out value, the saved choice stays untouched, even if the body contains
        // categories.
        if (body.OptOut is { } optOut)
        {
            var appChoice = new AppEmailPreferences(optOut, body.Categories);
            SaveChoice(playerId, request["app"], appChoice, isGlobalOptIn: optOut == NotOptedOut);
        }

        var needsVerification = !contact.IsVerified || contact.NewEmail != null;
        // Records are compared by value, so repeating the same request sends no second e-mail; the
        // "resend" operation exists for that. A change of the locale alone does send another link
        // while a confirmation is pending.
        if (needsVerification && contact != existing)
        {
            SendVerificationLink(contact, playerId);
        }

        return CreateResponse(new { email = body.Email, locale = body.Locale, qid = request.GetNumber("id") });
    }

    /// <summary>
    /// The callback runs only if the player has a contact. The "resend" operation relies on this,
    /// because its callback sends the e-mail.
    /// </summary>
    private Response RespondWithEmailContact(ServiceRequest request, Func<EmailContact, object?> createData)
    {
        var contact = _emails.Find(GetPlayerId(request));
        return contact == null ? CreateErrorResponse(NotFoundCode, "There is no e-mail address.") : CreateResponse(createData(contact));
    }

    private void SendVerificationLink(EmailContact contact, string playerId)
    {
        // A replacement that awaits confirmation takes precedence over the current address.
        // VerifyEmail makes the same choice when it compares addresses, so both must agree.
        var address = contact.NewEmail ?? contact.Email;

        // The code begins with the player's ID, which VerifyEmail reads.
        var code = $"{playerId}-{BackendState.CreateId()}";
        // The address is kept with the code, so that a link can confirm only the address to which
        // it was sent.
        State.Records<string>("email verifications").Set(code, address, playerId);
        var email = new Email(address, "Is this your address?", "Open this link to confirm your e-mail address.", State.Now)
        {
            Link = $"https://api.quenza.example/messaging/v1/verify/{code}",
        };
        _mailbox.Send(email, playerId);
    }

    private Response VerifyEmail(ServiceRequest request)
    {
        // For "12-abc", this gives "12". It requires that a player's ID contains no hyphen, or
        // only the ID's first part would be looked up.
        var playerId = request["code"].Split('-')[0];
        var address = State.Records<string>("email verifications").Find(request["code"]);
        // A link for "b@x" is refused once the player has entered "c@x" instead. Opening a link
        // twice succeeds both times, because the confirmed address is then the contact's current
        // one and still matches.
        if (address == null || _emails.Find(playerId) is not { } contact || address != (contact.NewEmail ?? contact.Email))
        {
            return Response.Text("This link has expired.", 404);
        }

        // Moves a replacement into its final place. Clearing NewEmail is what ends
        // "verification_in_progress".
        _emails.Set(playerId, contact with { Email = address, IsVerified = true, NewEmail = null }, owner: playerId);
        return Response.Text("Thank you! Your e-mail address is confirmed.");
    }

    private Response SendBatch(ServiceRequest request)
    {
        RequireSessionOrApp(request.HttpRequest);
        // Holds one result for each message in the order of the request, so clients can match them
        // by position. The response as a whole reports success even if deliveries failed.
        var results = new List<object>();
        foreach (var message in request.ReadBody<List<JsonObject?>>())
        {
            // A null entry and a message without "qid" both get an error of their own. ToString
            // accepts the ID as a JSON number or a string: 12 and "12" both give "12".
            var error = message?["qid"] is { } recipient
                ? Deliver(request["channel"], recipient.ToString(), message)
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

        // E-mail returns before the hourly limit is checked and is not stored as a notification,
        // so it neither uses up the limit nor is held back by it.
        if (channel == "email")
        {
            if (_emails.Find(recipient) is not { } contact)
            {
                return new DeliveryError(NotFoundCode, "There is no e-mail address.");
            }

            _mailbox.Send(new Email(contact.Email, $"Message {message["template_id"]}", $"{message["params"]}", State.Now), recipient);
            return null;
        }

        // Only this channel needs a registered device. For other channels, the message is stored
        // without looking up a contact.
        if (channel == PushNotificationChannel && _devices.Find(recipient) == null)
        {
            return new DeliveryError(NotFoundCode, "There is no registered device.");
        }

        var anHourAgo = State.Now.AddHours(-1);
        // Counts the recipient's notifications from all stored channels together in a sliding
        // hour. After 20 of them the next is refused, until the oldest is an hour old. Refused
        // messages are not stored and so do not prolong the wait.
        var recentNotifications = _notifications.FindByOwner(recipient).Count(notification => notification.Sent > anHourAgo);
        if (recentNotifications >= MaxNotificationsPerHour)
        {
            return new DeliveryError(ThrottledCode, "Too many notifications were sent within an hour.");
        }

        // The recipient must be the owner, because the count above finds notifications by owner.
        _notifications.Set(BackendState.CreateId(), new Notification(channel, message, State.Now), recipient);
        return null;
    }

    private Response ListCampaigns(ServiceRequest request)
    {
        RequireSessionOrApp(request.HttpRequest);
        // Duplicates must go, because ToDictionary throws on a repeated key, as "a,a" would
        // produce.
        var ids = (request.GetQueryParameter("ids") ?? "").Split(',').Distinct();
        // A status of 0 counts as no campaign, so such IDs are left out of the response instead of
        // causing an error.
        var campaigns = ids.Select(id => (Id: id, Status: _campaigns.Find(id))).Where(static campaign => campaign.Status != 0);
        return CreateResponse(new { campaigns_status = campaigns.ToDictionary() });
    }

    private sealed record DeliveryError(int Code, string Message);

    private sealed record EmailRequest(
        string Email, string Locale, int? OptOut = null, JsonObject? Categories = null, string? PlayerIp = null);
}
