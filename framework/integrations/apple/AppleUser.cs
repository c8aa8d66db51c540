using Outside.Apple;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>A player who has signed in with Apple.</summary>
public class AppleUser
{
    public string? UserId { get; set; }

    public string? Name { get; set; }

    public string? Email { get; set; }

    internal static AppleUser FromCredential(AppleIdCredential credential) =>
        new() { UserId = credential.User, Name = ConcatenatedName(credential.FullName), Email = credential.Email };

    /// <summary>Joins all parts of the name with spaces. Missing parts leave extra spaces. Returns null if all parts are empty.</summary>
    private static string? ConcatenatedName(AppleName? name)
    {
        var fullName = $"{name?.NamePrefix} {name?.GivenName} {name?.MiddleName} {name?.FamilyName} {name?.NameSuffix}".Trim();
        return fullName.Length == 0 ? null : fullName;
    }
}
