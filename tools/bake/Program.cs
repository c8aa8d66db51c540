using System.Globalization;
using Bake;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
if (args is ["show", var folder, var wanted, var picture])
{
    ContactSheet.Paint(folder, wanted, picture);
    return 0;
}

if (args is not [var assets, var target])
{
    Console.Error.WriteLine("""
        bake ASSETS TARGET              makes the program's resource folder from the assets, as the build does
        bake show ASSETS NAMES PICTURE  paints the pictures whose names begin with NAMES side by side on soil into a PNG
        """);
    return 2;
}

try
{
    Bakery.Bake(assets, target);
    return 0;
}
catch (AssetException e)
{
    foreach (var fault in e.Faults)
    {
        Console.Error.WriteLine(fault);
    }

    return 1;
}
