Console.WriteLine("the builder is not built yet"); return 1;
