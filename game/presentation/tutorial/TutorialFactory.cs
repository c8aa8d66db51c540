namespace Vrelworks.Orchado;

/// <summary>Loads the lessons.</summary>
public static class TutorialFactory
{
    public static TutorialData[] Create() => ConfigFactory.Read<TutorialData[]>("Data/tutorial");
}
