/*
 * Describes the backend's responses and the conditions under which they are usable. Validate
 * checks that the essential value is present, and CreateValidationString joins values of the
 * response into one text. Group moderation calls Validate itself and schedules a retry if it
 * returns false. The group and message variants inherit all their behavior from the user variants.
 */
using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Services.Swiftmote;

public class ReportUserResponse : RestBaseResponse
{
    /// <summary>
    /// With the timestamp 1000 and the secret "abc", the result is "1000-abc".
    /// </summary>
    public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{sharedSecret}";
}

public class ReportGroupResponse : ReportUserResponse;

public class ReportMessageResponse : ReportUserResponse;

public class UserStateResponse : RestBaseResponse
{
    public string? state;
    public long? expireTimestamp;
    public string? reasonId;
    /// <summary>
    /// Identifies the decision. Group moderation compares it to tell whether a newer decision has
    /// replaced the one that was seen.
    /// </summary>
    public string? incidentTag;
    public bool isInformed;

    /// <summary>
    /// Only the state is required, since a CLEAR state may come without a reason or an incident.
    /// </summary>
    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(state);

    /// <summary>
    /// Includes the state, as in "1000-MUTED-abc", so responses with different states give
    /// different strings.
    /// </summary>
    public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{state}-{sharedSecret}";
}

public class GroupStateResponse : UserStateResponse;

public class UserInformedResponse : RestBaseResponse
{
    public string? incidentTag;
    public string? previousState;
    public string? newState;
    public long? expireTimestamp;

    /// <summary>
    /// Group moderation stores newState as the group's current state, so a response without it is
    /// unusable.
    /// </summary>
    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(newState);

    public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{sharedSecret}";

    /// <summary>
    /// Creates the parameters of the analytics event that reports the change from the previous to the new moderation state.
    /// </summary>
    internal Dictionary<string, string?> CreateEventParameters(string? reasonId) => new()
    {
        ["action_type"] = "GET_INFORMED",
        ["prev_state"] = previousState,
        ["new_state"] = newState,
        ["reason_id"] = reasonId,
    };
}

public class GroupInformedResponse : UserInformedResponse;

public class ReportCategoriesResponse : RestBaseResponse
{
    public Dictionary<string, string>? categories;

    /// <summary>
    /// An empty dictionary is invalid here, just like null.
    /// </summary>
    public override bool Validate() => base.Validate() && categories is { Count: > 0 };

    public override string? CreateValidationString(string sharedSecret) =>
        categories is { Count: > 0 } ? string.Concat(categories.Select(static entry => $"{entry.Key}-{entry.Value}")) : null;
}
