namespace Quenza.Qdk.Services.Identity;

/// <summary>The environment of the identity service. All environments use the same gateway.</summary>
public enum ServiceEnvironment
{
    Production = 0,
    Staging = 1,
    Staging2 = 2,
    Staging3 = 3,
}
