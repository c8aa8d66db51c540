namespace Quenza.Qdk.Services.Identity;

/// <summary>Which of the identity services is meant; all lie behind the same gateway.</summary>
public enum ServiceEnvironment
{
    Production = 0,
    Staging = 1,
    Staging2 = 2,
    Staging3 = 3,
}
