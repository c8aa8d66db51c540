namespace Outside.Apple;

/// <summary>Identifies a signed-in player. For a sign-in with an Apple ID, this is an <see cref="AppleIdCredential"/>.</summary>
public record AppleCredential(string User);

/// <summary>
/// The credential of a player who has signed in with their Apple ID. Name and e-mail address are sent only at the first sign-in.
/// </summary>
/// <param name="State">The value that the program passed to the sign-in, so that it can recognise the response.</param>
public sealed record AppleIdCredential(string User, string? State, AppleName? FullName = null, string? Email = null)
    : AppleCredential(User);

/// <summary>The parts of a person's name.</summary>
public sealed record AppleName(
    string? NamePrefix = null, string? GivenName = null, string? MiddleName = null, string? FamilyName = null, string? NameSuffix = null);

/// <summary>The reason why a sign-in failed.</summary>
public sealed record AppleError(
    int Code, string? Domain = null, string? LocalizedDescription = null, string? LocalizedFailureReason = null);
