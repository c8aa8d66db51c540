namespace Vrelworks.Framework.Services.Compliance;

public class PersonalDataAccessException(string message) : Exception(message);

/// <summary>An attempt to read an identifier that a compliance implementation protects.</summary>
public class PersonalDataAccessNotAuthorizedException(string personalDataKey, string complianceName) : PersonalDataAccessException(
    $"Access to Personal Data '{personalDataKey}' is not authorized by '{complianceName}' compliance implementation.")
{
    public string PersonalDataKey => personalDataKey;

    public string ComplianceName => complianceName;
}
