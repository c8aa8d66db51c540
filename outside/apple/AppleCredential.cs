namespace Outside.Apple;

/// <summary>With what somebody has signed in; not always with his Apple ID.</summary>
public record AppleCredential(string User);

/// <summary>Name and address come with the first sign-in only.</summary>
/// <param name="State">What the program has given along, so that it knows its own login again.</param>
public sealed record AppleIdCredential(string User, string? State, AppleName? FullName = null, string? Email = null) : AppleCredential(User);

/// <summary>A name in its parts.</summary>
public sealed record AppleName(
    string? NamePrefix = null, string? GivenName = null, string? MiddleName = null, string? FamilyName = null, string? NameSuffix = null);

/// <summary>Why signing in has failed.</summary>
public sealed record AppleError(int Code, string? Domain = null, string? LocalizedDescription = null, string? LocalizedFailureReason = null);
