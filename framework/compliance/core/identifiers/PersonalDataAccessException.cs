namespace Vrelworks.Framework.Services.Compliance;

public class PersonalDataAccessException(string message) : Exception(message);

/// <summary>Thrown if the game reads an identifier that it is not allowed to access.</summary>
public class PersonalDataAccessNotAuthorizedException(string personalDataKey, string complianceName) : PersonalDataAccessException(
    $"Access to Personal Data '{personalDataKey}' is not authorized by '{complianceName}' compliance implementation.")
{
    public string PersonalDataKey => personalDataKey;

    public string ComplianceName => complianceName;
}
