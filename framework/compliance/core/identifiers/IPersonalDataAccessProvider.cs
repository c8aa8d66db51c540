namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Reads one identifier of the device.</summary>
public interface IPersonalDataAccessProvider
{
    string Key { get; }

    /// <summary>Whether <see cref="Initialize"/> must have ended before the identifier can be read.</summary>
    bool HasInitializer();

    /// <param name="completeCallback">Told once whether it worked, and if not, why.</param>
    void Initialize(Action<bool, string?> completeCallback);

    /// <summary>The identifier, read anew each time; none or empty when there is none.</summary>
    object? Data();

    AccessAuthorizationResult IsAccessAuthorized();
}

/// <summary>Whether an identifier may be read.</summary>
/// <param name="NotAuthorizedBy">Names what forbids it.</param>
public sealed record AccessAuthorizationResult(bool Authorized = false, string? NotAuthorizedBy = null);
