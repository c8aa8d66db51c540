namespace Backend;

/// <summary>Codes that are good for something. Each player can use one once, and whoever only guesses has to wait.</summary>
internal sealed class Codes(BackendState world)
{
    private const int MostGuesses = 5;
    private static readonly TimeSpan Cooldown = TimeSpan.FromMinutes(10);

    private readonly Records<Code> _codes = world.Records<Code>("codes");
    private readonly Records<DateTimeOffset> _uses = world.Records<DateTimeOffset>("code uses");
    private readonly Records<DateTimeOffset[]> _guesses = world.Records<DateTimeOffset[]>("code guesses");

    /// <summary>Uses a code, or tells why it cannot be used.</summary>
    public ServiceException? Take(string value, string userId, string appId, out Code? code)
    {
        code = _codes.Find(value);
        var guesses = (_guesses.Find(userId) ?? []).Where(guess => guess > world.Now - Cooldown).ToArray();
        if (guesses.Length >= MostGuesses)
        {
            return Refuse(1060218, "Too many codes were wrong.");
        }

        if (code == null)
        {
            _guesses.Set(userId, [.. guesses, world.Now], userId);
            return Refuse(1060211, "There is no such code.");
        }

        var refusal = !code.isPublished ? Refuse(1060213, "The code is not published.")
            : code.appId != null && code.appId != appId ? Refuse(1060217, "The code is for another game.")
            : world.Now < code.start ? Refuse(1060214, "The code is not good yet.")
            : world.Now >= code.end ? Refuse(1060215, "The code is not good any more.")
            : code.used >= code.limit ? Refuse(1060212, "The code was used too often.")
            : !_uses.Add($"{value}/{userId}", world.Now, userId) ? Refuse(1060216, "The player has used the code before.")
            : null;
        if (refusal == null)
        {
            _codes.Set(value, code with { used = code.used + 1 });
        }

        return refusal;
    }

    private static ServiceException Refuse(int code, string message) => new(400, "", code, message);
}

/// <param name="appId">The game for which it is, unless it is for all.</param>
/// <param name="limit">How many players can use it.</param>
internal sealed record Code(
    string product,
    int amount,
    string? sourceType = null,
    GiftPart[]? payload = null,
    string? appId = null,
    bool isPublished = true,
    DateTimeOffset? start = null,
    DateTimeOffset? end = null,
    int? limit = null,
    int used = 0);
