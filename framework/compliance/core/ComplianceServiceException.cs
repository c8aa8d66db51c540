namespace Vrelworks.Framework.Services.Compliance;

/// <summary>An error in a privacy check, which can deny the game access to the player's data.</summary>
public class ComplianceServiceException(string complianceName, string message) : Exception(message)
{
    public string ComplianceName => complianceName;
}

public class ComplianceServiceNotEnabledException(string complianceName)
    : ComplianceServiceException(complianceName, $"Compliance service {complianceName} is not enabled.");

public class ComplianceServiceNotSupportedException(string complianceName)
    : ComplianceServiceException(complianceName, $"{complianceName} not supported (platform, OS version, geo-location, etc.)");
