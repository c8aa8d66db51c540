using System.Diagnostics.CodeAnalysis;

namespace Backend;

/// <summary>
/// Checks the codes that players can redeem for rewards. Each player can use a code once, and must wait after entering too many wrong
/// codes.
/// </summary>
internal sealed class RewardCodes(BackendState state)
{
    private const int MaximumWrongCodes = 5;
    private static readonly TimeSpan Cooldown = TimeSpan.FromMinutes(10);

    // The errors that the game's client distinguishes.
    private const int UnknownCodeError = 1060211;
    private const int UseLimitError = 1060212;
    private const int UnpublishedCodeError = 1060213;
    private const int EarlyCodeError = 1060214;
    private const int ExpiredCodeError = 1060215;
    private const int RepeatedUseError = 1060216;
    private const int OtherGameError = 1060217;
    private const int TooManyWrongCodesError = 1060218;

    private readonly Records<RewardCode> _codes = state.Records<RewardCode>("codes");
    private readonly Records<DateTimeOffset> _uses = state.Records<DateTimeOffset>("code uses");
    private readonly Records<DateTimeOffset[]> _wrongCodeTimes = state.Records<DateTimeOffset[]>("code guesses");

    /// <summary>Redeems a code for a player. Returns false and the reason if the player cannot use the code.</summary>
    /// <remarks>The error is returned instead of thrown, because throwing it would roll back the number of wrong codes.</remarks>
    public bool TryRedeem(
        string codeText,
        string userId,
        string appId,
        [NotNullWhen(true)] out RewardCode? code,
        [NotNullWhen(false)] out ServiceException? error)
    {
        code = _codes.Find(codeText);
        var recentWrongCodeTimes = (_wrongCodeTimes.Find(userId) ?? []).Where(time => time > state.Now - Cooldown).ToArray();
        if (recentWrongCodeTimes.Length >= MaximumWrongCodes)
        {
            error = CreateError(TooManyWrongCodesError, "Too many wrong codes were entered.");
            return false;
        }

        if (code == null)
        {
            _wrongCodeTimes.Set(userId, [.. recentWrongCodeTimes, state.Now], owner: userId);
            error = CreateError(UnknownCodeError, "The code does not exist.");
            return false;
        }

        error = FindUsageError(code, appId);
        if (error != null)
        {
            return false;
        }

        if (!_uses.TryAdd($"{codeText}/{userId}", state.Now, userId))
        {
            error = CreateError(RepeatedUseError, "The player has already used the code.");
            return false;
        }

        _codes.Set(codeText, code with { used = code.used + 1 });
        return true;
    }

    private ServiceException? FindUsageError(RewardCode code, string appId)
    {
        if (!code.isPublished)
        {
            return CreateError(UnpublishedCodeError, "The code has not been published.");
        }

        if (code.appId != null && code.appId != appId)
        {
            return CreateError(OtherGameError, "The code is for another game.");
        }

        if (state.Now < code.start)
        {
            return CreateError(EarlyCodeError, "The code is not valid yet.");
        }

        if (state.Now >= code.end)
        {
            return CreateError(ExpiredCodeError, "The code has expired.");
        }

        return code.used >= code.limit ? CreateError(UseLimitError, "The code has been used too often.") : null;
    }

    private static ServiceException CreateError(int code, string message) => new(400, "", code, message);
}

/// <summary>A code and its reward. The member names are stored, so do not rename them.</summary>
/// <param name="appId">The game in which the code is valid, or null for all games.</param>
/// <param name="limit">The maximum number of players who can use the code, or null for no limit.</param>
internal sealed record RewardCode(
    string product,
    int amount,
    string? sourceType = null,
    GiftItem[]? payload = null,
    string? appId = null,
    bool isPublished = true,
    DateTimeOffset? start = null,
    DateTimeOffset? end = null,
    int? limit = null,
    int used = 0);
