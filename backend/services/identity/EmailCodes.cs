using System.Net.Mail;

namespace Backend;

/// <summary>
/// Verifies that an e-mail address belongs to a player, by sending a code to the address. A correct code can be exchanged for a token.
/// </summary>
/// <remarks>Codes and tokens can be used repeatedly until they expire, in case a response is lost.</remarks>
internal sealed class EmailCodes(BackendState state)
{
    private const int CodeLength = 6;
    private const int MaxErrors = 5;
    private static readonly TimeSpan CodeLifetime = TimeSpan.FromMinutes(15);
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(1);

    private readonly Records<Code> _codes = state.Records<Code>("email codes");
    private readonly Records<Token> _tokens = state.Records<Token>("email tokens");
    private readonly Records<Token> _links = state.Records<Token>("email links");
    private readonly Mailbox _mailbox = new(state);

    /// <summary>Returns an e-mail address in lowercase. Throws an error if the address is malformed or cannot receive e-mails.</summary>
    /// <param name="errorFamily">The part of the service that is named in errors, for example "emailAuth".</param>
    public static string ParseAddress(string? address, string errorFamily)
    {
        if (!MailAddress.TryCreate(address, out var parsed)
            || parsed.Address != address
            || !parsed.Host.Contains('.', StringComparison.Ordinal))
        {
            throw new IdentityException($"qis.{errorFamily}.invalidEmailAddress", $"'{address}' is not an e-mail address.");
        }

        if (parsed.Host.EndsWith(".invalid", StringComparison.OrdinalIgnoreCase))
        {
            throw new IdentityException($"qis.{errorFamily}.undeliverableEmailAddress", $"E-mails to '{address}' cannot be delivered.");
        }

        return address.ToLowerInvariant();
    }

    /// <summary>Sends a verification code to an e-mail address. Earlier codes for the address become invalid.</summary>
    /// <param name="owner">The player to whom the address belongs, or the address itself if it does not belong to anyone yet.</param>
    public void SendCode(string address, string owner)
    {
        var code = BackendState.CreateNumericCode(CodeLength);
        _codes.Set(address, new Code(code, state.Now + CodeLifetime, Errors: 0), owner);
        _mailbox.Send(new Email(address, "Your code", "Enter this code where you were asked for it.", state.Now) { Code = code }, owner);
    }

    /// <summary>Sends an e-mail with a verification link instead of a code.</summary>
    public void SendLink(string address, string owner)
    {
        var id = BackendState.CreateId();
        _links.Set(id, new Token(address, state.Now + TokenLifetime), owner);
        const string Text = "Open this link to confirm your e-mail address.";
        var link = $"https://accounts.quenza.example/verify/{id}";
        var email = new Email(address, "Is this your address?", Text, state.Now) { Link = link };
        _mailbox.Send(email, owner);
    }

    /// <summary>Throws an error unless the code was sent to this e-mail address and is still valid.</summary>
    /// <param name="isEmailAuth">Whether errors are reported in the format of the "emailAuth" operations.</param>
    public void CheckCode(string address, string? code, bool isEmailAuth = false)
    {
        var errorFamily = isEmailAuth ? "emailAuth" : "auth";
        if (code?.Length != CodeLength || !code.All(char.IsAsciiDigit))
        {
            throw new IdentityException($"qis.{errorFamily}.malformed", "The code must have six digits.");
        }

        if (_codes.Find(address) is not { } sentCode)
        {
            throw new IdentityException($"qis.{errorFamily}.authCodeNotFound", $"No code was sent to '{address}'.");
        }

        if (sentCode.Until <= state.Now)
        {
            throw new IdentityException("qis.auth.codeExpired", "The code has expired.");
        }

        if (sentCode.Errors >= MaxErrors)
        {
            throw new IdentityException("qis.auth.maxInvalidAttempts", "Too many wrong codes were entered.");
        }

        if (sentCode.Text != code)
        {
            // The number of errors is saved although the request fails, because an IdentityException does not roll back the changes.
            _codes.Set(address, sentCode with { Errors = sentCode.Errors + 1 });
            throw new IdentityException(isEmailAuth ? "qis.emailAuth.authCodeInvalid" : "qis.auth.codeInvalid", "The code is wrong.");
        }
    }

    public string CreateToken(string address, string owner)
    {
        var token = BackendState.CreateId();
        _tokens.Set(token, new Token(address, state.Now + TokenLifetime), owner);
        return token;
    }

    /// <summary>Returns the e-mail address that a link verifies, or null if the link is unknown or has expired.</summary>
    public string? FindVerifiedAddress(string linkId)
    {
        var link = _links.Find(linkId);
        return link?.Until > state.Now ? link.Address : null;
    }

    /// <summary>Throws an error unless the token was issued for this e-mail address and is still valid.</summary>
    public void CheckToken(string address, string? tokenId)
    {
        if (tokenId == null || _tokens.Find(tokenId) is not { } token || token.Address != address)
        {
            throw new IdentityException("qis.auth.codeInvalid", "The token is not for this address.");
        }

        if (token.Until <= state.Now)
        {
            throw new IdentityException("qis.emailAuth.tokenExpired", "The token has expired.");
        }
    }

    private sealed record Code(string Text, DateTimeOffset Until, int Errors);

    private sealed record Token(string Address, DateTimeOffset Until);
}
