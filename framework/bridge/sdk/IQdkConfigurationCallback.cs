namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A game that puts one into the context has the last word about the publisher's services before they are built.</summary>
public interface IQdkConfigurationCallback
{
    void Configure(Quenza.Core.Qdk.Builder builder);
}
