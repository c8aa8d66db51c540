namespace Quenza.Qdk.Services.Messaging;

/// <summary>Specifies where in the game the player made their choice about marketing e-mail.</summary>
public enum OptOutStatusInputType
{
    CreateAccount = 0,
    EmailAttribution = 1,
    GameFlow = 2,
}

/// <summary>
/// The player's choice for each e-mail category: 1 to opt out, 0 to receive e-mail, or null if they have not decided.
/// </summary>
public class CategoryOptouts(int? marketing = null, int? vip = null)
{
    public int? Marketing { get; } = marketing;

    public int? Vip { get; } = vip;

    public Dictionary<string, object?> ToDictionary()
    {
        var optOutFlags = new Dictionary<string, object?>();
        if (Marketing != null)
        {
            optOutFlags["marketing"] = Marketing;
        }

        if (Vip != null)
        {
            optOutFlags["vip"] = Vip;
        }

        return optOutFlags;
    }
}

/// <summary>The player's choice about marketing e-mail for one application.</summary>
internal sealed class OptOutStatus(string appId, bool optOut)
{
    public string AppId { get; } = appId;

    public int OptOut { get; } = optOut ? 1 : 0;
}

/// <summary>The request body for version 1 of the opt-out service, which expects a list of applications.</summary>
internal sealed class OptOutStatusParams(IReadOnlyList<OptOutStatus> apps, OptOutStatusInputType inputType)
{
    public IReadOnlyList<OptOutStatus> Apps { get; } = apps;

    public OptOutStatusInputType InputType { get; } = inputType;

    public Dictionary<string, object?> ToDictionary(bool optOut) => CreateBody(ToAppsList(), optOut, InputType);

    /// <summary>Creates the request body for the player's choice about marketing e-mail.</summary>
    /// <remarks>
    /// Consent applies to all applications, and the service stores where it was given. A refusal applies only to the given applications.
    /// </remarks>
    internal static Dictionary<string, object?> CreateBody(object apps, bool hasOptedOut, OptOutStatusInputType inputType)
    {
        var body = new Dictionary<string, object?> { ["apps"] = apps };
        if (!hasOptedOut)
        {
            body["global"] = new Dictionary<string, object?> { ["opt_out"] = 0 };
            var origin = new Dictionary<string, object?> { ["portal"] = "marketing_opt_in" };
            body["origin"] = origin;

            var inputTypeName = GetInputTypeName(inputType);
            if (inputTypeName != null)
            {
                origin["type"] = inputTypeName;
            }
        }

        return body;
    }

    private static string? GetInputTypeName(OptOutStatusInputType inputType) => inputType switch
    {
        OptOutStatusInputType.CreateAccount => "create_account",
        OptOutStatusInputType.EmailAttribution => "email_attribution",
        OptOutStatusInputType.GameFlow => "game_flow",
        _ => null,
    };

    private List<object?> ToAppsList() =>
        [.. Apps.Select(static app => new Dictionary<string, object?> { ["app_id"] = app.AppId, ["opt_out"] = app.OptOut })];
}

/// <summary>The player's choice about marketing e-mail for one application and its e-mail categories.</summary>
internal sealed class OptOutStatusV2(string appId, bool optOut, CategoryOptouts? categoryOptouts)
{
    public string AppId { get; } = appId;

    public int OptOut { get; } = optOut ? 1 : 0;

    public CategoryOptouts? Category { get; } = categoryOptouts;
}

/// <summary>The request body for version 2 of the opt-out service, which expects the applications keyed by ID.</summary>
internal sealed class OptOutStatusV2Params(OptOutStatusV2 app, OptOutStatusInputType inputType)
{
    public OptOutStatusV2 App { get; } = app;

    public OptOutStatusInputType InputType { get; } = inputType;

    public Dictionary<string, object?> ToDictionary(bool optOut) => OptOutStatusParams.CreateBody(ToAppDictionary(), optOut, InputType);

    private Dictionary<string, object?> ToAppDictionary()
    {
        var appEntry = new Dictionary<string, object?> { ["opt_out"] = App.OptOut };
        if (App.Category != null)
        {
            appEntry["categories"] = App.Category.ToDictionary();
        }

        return new() { [App.AppId] = appEntry };
    }
}
