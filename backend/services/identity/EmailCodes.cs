using System.Net.Mail;

namespace Backend;

/// <summary>
/// Finds out whose an e-mail address is: by a code in a letter, or by the token for which it was exchanged. Both stay good until they run out,
/// since an answer may be lost and asked for again.
/// </summary>
internal sealed class EmailCodes(World world)
{
    private const int Digits = 6;
    private const int MaxErrors = 5;
    private static readonly TimeSpan CodeLifetime = TimeSpan.FromMinutes(15);
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(1);

    private readonly Records<Code> _codes = world.Records<Code>("email codes");
    private readonly Records<Token> _tokens = world.Records<Token>("email tokens");
    private readonly Records<Token> _links = world.Records<Token>("email links");
    private readonly LetterBox _letters = new(world);

    /// <summary>The address in its plain form.</summary>
    /// <param name="family">The part of the service in whose name errors come.</param>
    public static string Check(string? address, string family)
    {
        if (!MailAddress.TryCreate(address, out var parsed) || parsed.Address != address || !parsed.Host.Contains('.', StringComparison.Ordinal))
        {
            throw new IdentityError($"qis.{family}.invalidEmailAddress", $"'{address}' is no e-mail address.");
        }

        return parsed.Host.EndsWith(".invalid", StringComparison.OrdinalIgnoreCase)
            ? throw new IdentityError($"qis.{family}.undeliverableEmailAddress", $"Nothing can be sent to '{address}'.")
            : address.ToLowerInvariant();
    }

    /// <summary>Sends a new code, which replaces the one before.</summary>
    /// <param name="owner">The player whose address it is, or the address itself while it is nobody's.</param>
    public void Send(string address, string owner)
    {
        var code = World.NewCode(Digits);
        _codes.Set(address, new Code(code, world.Now + CodeLifetime, 0), owner);
        _letters.Send(new Letter(address, "Your code", "Type it where you were asked for it.", world.Now) { Code = code }, owner);
    }

    /// <summary>Sends a link in place of a code.</summary>
    public void SendLink(string address, string owner)
    {
        var id = World.NewId();
        _links.Set(id, new Token(address, world.Now + TokenLifetime), owner);
        var link = $"https://accounts.quenza.example/verify/{id}";
        _letters.Send(new Letter(address, "Is this your address?", "Open the link, and we will know.", world.Now) { Link = link }, owner);
    }

    public void Test(string address, string? typed, bool isEmailAuth = false)
    {
        var family = isEmailAuth ? "emailAuth" : "auth";
        if (typed?.Length != Digits || !typed.All(char.IsAsciiDigit))
        {
            throw new IdentityError($"qis.{family}.malformed", "A code has six digits.");
        }

        if (_codes.Find(address) is not { } code)
        {
            throw new IdentityError($"qis.{family}.authCodeNotFound", $"No code was sent to '{address}'.");
        }

        if (code.Until <= world.Now)
        {
            throw new IdentityError("qis.auth.codeExpired", "The code has run out.");
        }

        if (code.Errors >= MaxErrors)
        {
            throw new IdentityError("qis.auth.maxInvalidAttempts", "There were too many wrong codes.");
        }

        if (code.Text != typed)
        {
            _codes.Set(address, code with { Errors = code.Errors + 1 });
            throw new IdentityError(isEmailAuth ? "qis.emailAuth.authCodeInvalid" : "qis.auth.codeInvalid", "The code is wrong.");
        }
    }

    public string CreateToken(string address, string owner)
    {
        var token = World.NewId();
        _tokens.Set(token, new Token(address, world.Now + TokenLifetime), owner);
        return token;
    }

    /// <summary>The address that a link verifies; none when it has run out.</summary>
    public string? AddressOf(string link) => _links.Find(link) is { } known && known.Until > world.Now ? known.Address : null;

    public void TestToken(string address, string? text)
    {
        if (text == null || _tokens.Find(text) is not { } token || token.Address != address)
        {
            throw new IdentityError("qis.auth.codeInvalid", "The token is not for this address.");
        }

        if (token.Until <= world.Now)
        {
            throw new IdentityError("qis.emailAuth.tokenExpired", "The token has run out.");
        }
    }

    private sealed record Code(string Text, DateTimeOffset Until, int Errors);

    private sealed record Token(string Address, DateTimeOffset Until);
}
