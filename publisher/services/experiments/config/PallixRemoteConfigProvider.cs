namespace Quenza.Qdk.Services.Pallix;

/// <summary>Gives the variables of an experiment as they are.</summary>
public class PallixRemoteConfigProvider : PallixRemoteConfigProviderBase<IReadOnlyDictionary<string, string>>
{
    public PallixRemoteConfigProvider(
        PallixServiceBase? pallixService,
        string? experimentName,
        IReadOnlyDictionary<string, string>? attributes,
        PallixEnvironment environment,
        int maxRetries)
        : base(pallixService, experimentName)
    {
        Attributes = attributes;
        Environment = environment;
        MaxRetries = maxRetries;
    }

    protected override IReadOnlyDictionary<string, string> ParseVariables(IReadOnlyDictionary<string, string> variables) => variables;
}
